#pragma once
#include "engine/math/Quat.h"
#include "engine/scene/Component.h"

// Small things on springs, which nod when what they stand on, the object of this, gains or loses speed.
class BobbleManager : public Component {
    COMPONENT(BobbleManager, Component)
protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnLateFrame() override;

private:
    struct Spring {
        Quat rest, rotation;
        Vec3 angularVelocity;
    };

    // ---- Template
    float _amount = 4; // degrees for each metre a second in a second
    float _speed = 100, _damping = 10;
    std::vector<Ref<Object>> _bobbleObjects;

    std::vector<Spring> _springs; // one for each
    Vec3 _previousPosition, _previousVelocity;
};
