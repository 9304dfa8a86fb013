#pragma once
#include "engine/animation/AnimationClip.h"
#include "engine/scene/Component.h"
#include <span>

// An object in the hands of its clips: the parts that they move, found once, and how these stand at rest.
// All of them are posed in each frame, those that the present clip leaves alone at rest.
class Puppet {
public:
    // Before all other late hooks, which can so change what the frame's animation made.
    static constexpr int LateOrder = -1000;

    // Does nothing the second time.
    void Bind(Object& object, std::span<AnimationClip* const> clips);
    bool IsBound() const { return _isBound; }
    // Puts everything back to rest and forgets it.
    void Release();

    // From the beginning of a clip, or to rest if there is none. Blends into it for `fade` seconds.
    void Start(const AnimationClip* clip, float fade = 0);
    const AnimationClip* Clip() const { return _clip; }
    float Time() const { return _time; }
    void SetTime(float seconds) { _time = seconds; }

    // True when the clip reaches its end, where a loop begins anew. A missing one is always at its end.
    bool Advance(float seconds, float speed);
    void Pose();

private:
    using Numbers = AnimationTrack::Numbers;
    struct Part {
        AnimationTrack::Kind kind;
        const Field* field;
        Ref<Object> object;
        Ref<Component> component;
        Numbers rest{}, before{}, now{}; // `before` is where a fade comes from

        Numbers Read() const;
        void Write() const;
        Numbers Changed(const Numbers& change) const;
        Numbers Blended(float weight) const;
    };
    struct String {
        const AnimationClip* clip;
        const AnimationTrack* track;
        size_t part;
    };

    void Bind(Object& object, const AnimationClip& clip, const AnimationTrack& track);
    size_t FindPart(const AnimationTrack& track, Object& object, Component* component);

    std::vector<Part> _parts;
    std::vector<String> _strings;
    const AnimationClip* _clip = nullptr;
    float _time = 0;
    float _fade = 0, _faded = 0;
    bool _isBound = false;
};
