#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <unordered_map>

// What an island sounds like under the feet; stands in its scene.
class SurfaceManager : public Component {
    COMPONENT(SurfaceManager, Component)
public:
    struct SurfaceType {
        RECORD(SurfaceType)
        std::string StepSoundName; // a number from 1 to GameInfo::StepSoundCount follows it
        std::vector<Ref<Object>> Transforms;
        std::vector<std::string> Names; // of objects that only come with the island's ground
    };

    static inline Static<Ref<SurfaceManager>> Instance;
    // The step on a surface, or on none, at that place.
    static const std::string& GetStepSound(const Object* surface, Vec3 position);

protected:
    void OnCreate() override;

private:
    const std::string& SoundOf(const Object& surface) const;

    std::vector<SurfaceType> _surfaceTypes;
    std::string _groundStepSound; // of everything else; empty for that of the game
    std::unordered_map<Ref<Object>, std::string> _stepSounds;
    std::unordered_map<std::string, std::string> _stepSoundsByName;
};
