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
    };

    static inline Static<Ref<SurfaceManager>> Instance;
    // The step on a surface, or on none, at that place.
    static const std::string& GetStepSound(const Object* surface, Vec3 position);

protected:
    void OnCreate() override;

private:
    std::vector<SurfaceType> _surfaceTypes;
    std::unordered_map<Ref<Object>, std::string> _stepSounds;
};
