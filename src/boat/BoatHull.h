#pragma once
#include "engine/scene/Component.h"

class Body;
class BoatMotor;

// Lets a boat ride on the waves: the sea lifts it where it dips in, and rights it when it has tipped over. Only the motor
// steers it, so the boat skids in turns; the damping of its Body says how much. Stands beside that Body.
class BoatHull : public Component {
    COMPONENT(BoatHull, Component)
public:
    Body& Rig() const;
    bool IsAfloat() const { return _isAfloat; } // its propeller is in the water
    // Call this in each step, also without throttle. With its propeller in the air the boat gets no push, unless it has run
    // aground.
    void Push(const BoatMotor& motor, float throttle);

protected:
    void OnCreate() override;
    void OnStep() override;
    void OnContactStay(const Contact& contact) override;

private:
    void Lift(Vec3 point);
    void TurnUpright();

    // ---- Template
    std::vector<Ref<Object>> _forcePoints; // where the sea lifts it
    float _boatBounciness = 0.35f;         // the part of its bobbing that the sea leaves
    float _linearDampAboveWater = 0.05f, _angularDampAboveWater = 0.25f;
    float _antiRollOverForce = 500, _maxYPosForAntiRollOver = 3;

    Ref<Body> _rig;
    float _linearDamp = 0, _angularDamp = 0; // with the propeller in the water
    bool _isAfloat = false;
    double _lastAground = -1; // when the hull touched the ground
    Vec3 _lastFree;           // where the boat floated and touched nothing
};
