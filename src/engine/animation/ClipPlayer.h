#pragma once
#include "engine/animation/Puppet.h"

// Plays clips by the last part of their path, one at a time: Play("Reload"). They take their time in game seconds
// whether somebody sees them or not, and rules may wait for their end. A clip that isn't there ends at once.
class ClipPlayer : public Component {
    COMPONENT(ClipPlayer, Component)
public:
    static constexpr int LateOrder = Puppet::LateOrder;

    // From its beginning; ends all others.
    void Play(std::string_view clip);
    // Everything stays as it stands, until another clip begins.
    void Stop() { _isPlaying = false; }
    bool IsPlaying() const { return _isPlaying; }
    bool IsPlaying(std::string_view clip) const;

    // Of the clip that was played last. With speed 0 it stands still, wherever its time is set to.
    float PlayTime() const { return _puppet.Time(); }
    void SetPlayTime(float seconds) { _puppet.SetTime(seconds); }
    float Speed() const { return _speed; }
    void SetSpeed(float speed) { _speed = speed; }

    float Length(std::string_view clip) const;
    // How far it has come, 0..1; 1 when it has ended or isn't there.
    float Progress(std::string_view clip) const;

protected:
    void OnCreate() override;
    void OnStart() override { _puppet.Bind(object, _clips); }
    void OnLateFrame() override;

private:
    const AnimationClip* Find(std::string_view name) const;

    std::vector<AnimationClip*> _clips;
    std::string _playsAtStart;
    float _speed = 1;
    float _fade = 0; // seconds to blend into a clip

    Puppet _puppet;
    bool _isPlaying = false;
    uint64_t _beginning = 0; // the frame that shows the clip's first moment
};
