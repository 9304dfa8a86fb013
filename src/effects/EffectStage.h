#pragma once
#include "engine/math/Quat.h"
#include "engine/scene/Component.h"
#include <map>

class ParticleSystem;

// Effects by name: the children of this object. Each effect exists once and is moved to where it plays. If an
// effect is asked for at several places in one frame, it plays at one place in each of the next frames.
class EffectStage : public Component {
    COMPONENT(EffectStage, Component)
public:
    static constexpr int LateOrder = -10; // before particles are emitted

    // Without a direction the effect keeps its rotation from the scene.
    void Show(std::string_view effect, Vec3 position, Vec3 direction);

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    struct Place {
        Vec3 position;
        Quat rotation;
    };
    struct Effect {
        Ref<ParticleSystem> system; // the effect's children play with it
        Quat rotation;              // from the scene
        std::vector<Place> wanted;
    };
    std::map<std::string, Effect, std::less<>> _effects;
    bool _hasWarned = false; // of an unknown name
};
