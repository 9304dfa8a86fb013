#include "boat/BoatHull.h"
#include "boat/BoatMotor.h"
#include "core/VantelUtils.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/physics/Contact.h"
#include "engine/scene/Time.h"
#include "world/WaterManager.h"
#include <algorithm>

FIELDS(BoatHull, _forcePoints, _boatBounciness, _linearDampAboveWater, _angularDampAboveWater,
       _antiRollOverForce, _maxYPosForAntiRollOver)

static constexpr float UprightShare = 0.9f;
// A boat that has run aground is pushed back to where it last floated, unless its driver steers farther up the beach.
static constexpr float SpeedOnLand = 3, PushOnLand = 7; // metres a second; newtons for each kilogram
// When the boat lies side-on to the beach, both directions count as leading back to the sea.
static constexpr float Broadside = 0.3f;
// While the boat scrapes over the ground, contacts are at most this far apart.
static constexpr double SecondsBetweenBumps = 0.2;
// A boat that is caught between rocks touches nothing for a moment now and then.
static constexpr double SecondsToBeFree = 1;
// A boat that its driver can't get off the ground is put back to where it last floated.
static constexpr float LongestStruggle = 4, LeastProgress = 0.5f; // seconds; metres

void BoatHull::OnCreate() {
    _rig = object.Get<Body>();
    _linearDamp = _rig->Damping();
    _angularDamp = _rig->AngularDamping();
}

Body& BoatHull::Rig() const { return *_rig; }

void BoatHull::OnStep() {
    for (const Ref<Object>& point : _forcePoints)
        Lift(_rig->Position() + _rig->Rotation() * point->LocalPosition());
    TurnUpright();
}

void BoatHull::Lift(Vec3 point) {
    WaterManager::WaterInfo water = WaterManager::GetWaterInfo(point);
    if (!water.underWater) return;
    float force = WaterManager::BoatWaterForce(), lift = std::abs(water.depth) * force;
    float damping = -_rig->VelocityAt(point).y * force * (1 - _boatBounciness);
    _rig->AddForceAt(Vec3::Up * (lift + std::clamp(damping, -lift, force)), point);
}

void BoatHull::TurnUpright() {
    Quat rotation = _rig->Rotation();
    if (_rig->Position().y > _maxYPosForAntiRollOver || rotation.Up().y >= UprightShare) return;
    Quat upright = Quat::Euler(0, rotation.ToEuler().y, 0);
    _rig->AddTorque(VantelUtils::GetAngularVelocityToTarget(rotation, upright) * _antiRollOverForce);
}

void BoatHull::OnContactStay(const Contact& contact) {
    if (!contact.otherBody) _lastAground = Time::Now();
}

void BoatHull::Push(const BoatMotor& motor, float throttle) {
    _isAfloat = motor.IsInWater();
    _rig->SetDamping(_isAfloat ? _linearDamp : _linearDampAboveWater);
    _rig->SetAngularDamping(_isAfloat ? _angularDamp : _angularDampAboveWater);
    bool isAground = Time::Now() - _lastAground < SecondsBetweenBumps;
    if (_isAfloat && Time::Now() - _lastAground > SecondsToBeFree) RememberFreePlace();
    if (throttle == 0) return;
    Vec3 push = motor.Thrust() * throttle, way = Flat(_lastFree.position - _rig->Position()),
         toSea = way.Normalized();
    bool leadsAshore = Dot(push.Normalized(), toSea) < -Broadside;
    if (isAground && !leadsAshore && TriesInVain(way.Length()))
        return _rig->Teleport(_lastFree.position, _lastFree.rotation);
    if (_isAfloat) return _rig->AddForceAt(push, motor.Propeller()->Position());
    if (isAground && !leadsAshore && Dot(_rig->Velocity(), toSea) < SpeedOnLand)
        _rig->AddForce(toSea * (PushOnLand * _rig->Mass()));
}

// The very last place may lie between the rocks.
void BoatHull::RememberFreePlace() {
    static constexpr float StepBack = 8, Jump = 50; // metres
    Pose here{_rig->Position(), _rig->Rotation()};
    float way = Distance(here.position, _newestFree.position);
    _secondsInVain = 0;
    if (way < StepBack) return;
    _lastFree = way < Jump ? _newestFree : here;
    _newestFree = here;
}

bool BoatHull::TriesInVain(float wayLeft) {
    bool getsOff = _secondsInVain > 0 && wayLeft < _leastWayLeft - LeastProgress;
    if (_secondsInVain == 0 || getsOff) _leastWayLeft = wayLeft;
    _secondsInVain = getsOff ? 0 : _secondsInVain + Time::StepLength();
    if (_secondsInVain < LongestStruggle) return false;
    _secondsInVain = 0;
    return true;
}
