#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <unordered_map>

// The sounds of footsteps on an island. Stands in the island's scene.
class SurfaceManager : public Component {
    COMPONENT(SurfaceManager, Component)
public:
    struct SurfaceType {
        RECORD(SurfaceType)
        std::string StepSoundName;
        std::vector<Ref<Object>> Transforms;
        // Names of surfaces that the scene can't refer to, because they are created with the ground.
        std::vector<std::string> Names;
    };

    static inline Static<Ref<SurfaceManager>> Instance;
    // The name of the step sound at this place. `surface` may be none.
    static const std::string& GetStepSound(const Object* surface, Vec3 position);
    static const std::string& GetDryStepSound(const Object* surface); // where the islands' sea isn't

protected:
    void OnCreate() override;

private:
    const std::string& SoundOf(const Object& surface) const;

    std::vector<SurfaceType> _surfaceTypes;
    std::string _groundStepSound; // for all other surfaces; empty: the game's standard sound
    std::unordered_map<Ref<Object>, std::string> _stepSounds;
    std::unordered_map<std::string, std::string> _stepSoundsByName;
};
