#pragma once
#include "engine/math/Pose.h"
#include "engine/scene/Component.h"

class Body;
class BoatMotor;

// Makes a boat float on the waves: the sea lifts each point that is under water, and turns the boat upright when it has
// tipped over. Only the motor steers the boat, so it skids in turns; how much depends on the damping of its Body.
// Stands beside that Body.
class BoatHull : public Component {
    COMPONENT(BoatHull, Component)
public:
    Body& Rig() const;
    bool IsAfloat() const { return _isAfloat; } // the propeller is in the water
    // Call this in each step, also without throttle. A boat whose propeller is in the air gets no push, unless it has
    // run aground.
    void Push(const BoatMotor& motor, float throttle);

protected:
    void OnCreate() override;
    void OnStep() override;
    void OnContactStay(const Contact& contact) override;

private:
    void Lift(Vec3 point);
    void TurnUpright();
    void RememberFreePlace();
    bool TriesInVain(float wayLeft);

    // ---- Template
    std::vector<Ref<Object>> _forcePoints; // the points where the sea lifts the boat
    float _boatBounciness = 0.35f;         // share of the rocking that the sea doesn't slow down
    float _linearDampAboveWater = 0.05f, _angularDampAboveWater = 0.25f;
    float _antiRollOverForce = 500, _maxYPosForAntiRollOver = 3;

    Ref<Body> _rig;
    float _linearDamp = 0, _angularDamp = 0; // while the propeller is in the water
    bool _isAfloat = false;
    double _lastAground = -1; // when the hull touched the ground
    // Where the boat floated and touched nothing: some metres back, and since then.
    Pose _lastFree, _newestFree;
    // Since the boat last got closer to that place: how near it was then, and for how long the driver has tried since.
    float _leastWayLeft = 0, _secondsInVain = 0;
};
