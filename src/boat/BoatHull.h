#pragma once
#include "engine/scene/Component.h"

class Body;
class BoatMotor;

// Lets a boat ride on the waves: the sea lifts it where it dips in, holds it against drifting sideways, and rights it
// when it has tipped over. Stands beside its Body.
class BoatHull : public Component {
    COMPONENT(BoatHull, Component)
public:
    Body& Rig() const;
    bool IsAfloat() const { return _isAfloat; } // not in the air or on land
    // For one step. Out of the water a propeller only pulls back.
    void Push(const BoatMotor& motor, float throttle);

protected:
    void OnCreate() override;
    void OnStep() override;

private:
    void Lift(Vec3 point);
    void HoldCourse();
    void TurnUpright();

    // ---- Template
    std::vector<Ref<Object>> _forcePoints; // where the sea lifts it
    float _boatBounciness = 0.35f;         // the part of its bobbing that the sea leaves
    float _linearDampAboveWater = 0.05f, _angularDampAboveWater = 0.25f;
    float _keel = 1.5f; // share of its sideways speed that the water takes each second
    // Against the middle of its mass: above it the boat leans into turns, behind it the bow keeps ahead.
    Vec3 _keelPlace{0, 0.3f, -0.4f};
    float _antiRollOverForce = 500, _maxYPosForAntiRollOver = 3;

    Ref<Body> _rig;
    float _linearDamp = 0, _angularDamp = 0; // in the water
    bool _isAfloat = false;
};
