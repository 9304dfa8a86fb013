#pragma once
#include "engine/math/Quat.h"
#include "engine/scene/Component.h"
#include <map>

class ParticleSystem;

// Effects by name: the children of this object. Each exists once and is moved to where it is wanted. Wanted more often
// in a frame, it plays in as many frames, one place after the other.
class EffectStage : public Component {
    COMPONENT(EffectStage, Component)
public:
    static constexpr int LateOrder = -10; // before particles are made

    // Without a direction it looks the way that it has in the scene.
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
        Ref<ParticleSystem> system; // with all below it
        Quat rotation;              // its own
        std::vector<Place> wanted;
    };
    std::map<std::string, Effect, std::less<>> _effects;
    bool _hasWarned = false; // of an unknown name
};
