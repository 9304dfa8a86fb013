#pragma once
#include "engine/animation/Spring6.h"
#include "engine/scene/Component.h"

// Small things on springs, which nod when what they stand on, the object of this, gains or loses speed.
class BobbleManager : public Component {
    COMPONENT(BobbleManager, Component)
protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnLateFrame() override;

private:
    struct Bobble {
        Quat rest;
        Spring6 spring;
    };

    // ---- Template
    float _amount = 2; // degrees for each metre a second in a second
    float _speed = 100, _damping = 10;
    std::vector<Ref<Object>> _bobbleObjects;

    std::vector<Bobble> _bobbles; // one for each
    Vec3 _previousPosition, _previousVelocity;
};
