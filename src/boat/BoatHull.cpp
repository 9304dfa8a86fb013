#include "boat/BoatHull.h"
#include "boat/BoatMotor.h"
#include "core/VantelUtils.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "world/WaterManager.h"
#include <algorithm>

FIELDS(BoatHull, _forcePoints, _boatBounciness, _linearDampAboveWater, _angularDampAboveWater, _keel,
       _keelPlace, _antiRollOverForce, _maxYPosForAntiRollOver)

static constexpr float UprightShare = 0.9f;

void BoatHull::OnCreate() {
    _rig = object.Get<Body>();
    _linearDamp = _rig->Damping();
    _angularDamp = _rig->AngularDamping();
}

Body& BoatHull::Rig() const { return *_rig; }

void BoatHull::OnStep() {
    _isAfloat = false;
    for (const Ref<Object>& point : _forcePoints)
        Lift(_rig->Position() + _rig->Rotation() * point->LocalPosition());
    _rig->SetDamping(_isAfloat ? _linearDamp : _linearDampAboveWater);
    _rig->SetAngularDamping(_isAfloat ? _angularDamp : _angularDampAboveWater);
    if (_isAfloat) HoldCourse();
    TurnUpright();
}

void BoatHull::Lift(Vec3 point) {
    WaterManager::WaterInfo water = WaterManager::GetWaterInfo(point);
    if (!water.underWater) return;
    _isAfloat = true;
    float force = WaterManager::BoatWaterForce(), lift = std::abs(water.depth) * force;
    float damping = -_rig->VelocityAt(point).y * force * (1 - _boatBounciness);
    _rig->AddForceAt(Vec3::Up * (lift + std::clamp(damping, -lift, force)), point);
}

void BoatHull::HoldCourse() {
    Vec3 side = _rig->Rotation().Right();
    side = Flat(side).Normalized();
    Vec3 hold = side * (-Dot(_rig->Velocity(), side) * _keel * _rig->Mass());
    _rig->AddForceAt(hold, _rig->WorldCenterOfMass() + _rig->Rotation() * _keelPlace);
}

void BoatHull::TurnUpright() {
    Quat rotation = _rig->Rotation();
    if (_rig->Position().y > _maxYPosForAntiRollOver || rotation.Up().y >= UprightShare) return;
    Quat upright = Quat::Euler(0, rotation.ToEuler().y, 0);
    _rig->AddTorque(VantelUtils::GetAngularVelocityToTarget(rotation, upright) * _antiRollOverForce);
}

void BoatHull::Push(const BoatMotor& motor, float throttle) {
    bool pushesOff = throttle < 0; // who has run aground gets away again
    if (motor.IsInWater() || pushesOff)
        _rig->AddForceAt(motor.Thrust() * throttle, motor.Propeller()->Position());
}
