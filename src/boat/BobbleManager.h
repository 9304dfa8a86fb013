#pragma once
#include "engine/animation/Spring6.h"
#include "engine/scene/Component.h"

// Small things on springs that nod when the object they stand on gains or loses speed.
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
    float _amount = 2; // degrees for an acceleration of 1 m/s²
    float _speed = 100, _damping = 10;
    std::vector<Ref<Object>> _bobbleObjects;

    std::vector<Bobble> _bobbles; // one for each
    Vec3 _previousPosition, _previousVelocity;
};
