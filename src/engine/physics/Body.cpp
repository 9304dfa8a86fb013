#include "engine/physics/Body.h"
#include "engine/math/Math.h"
#include "engine/physics/PhysicsState.h"
#include "engine/scene/Time.h"

static constexpr float LeastMass = 1e-4f; // kilograms

FIELDS(Body, _mass, _kinematic, _gravity, _damping, _angularDamping, _maxSpeed, _sleepSpeed, _rotationFrozen,
       _interpolated, _ownCenter, _centerOfMass)

Body::Body() = default;
Body::~Body() = default;

void Body::OnEnable() {
    _mass = std::max(_mass, LeastMass);
    _state = std::make_unique<BodyState>(*this);
}
void Body::OnDisable() { _state = nullptr; }

// ---- Place

Vec3 Body::Position() const {
    if (!_state) return object.Position();
    PhysicsState::Get().Sync();
    return _state->pose.position;
}

Quat Body::Rotation() const {
    if (!_state) return object.Rotation();
    PhysicsState::Get().Sync();
    return _state->pose.rotation;
}

Pose Body::ShownPose(double secondsAgo) const {
    if (!_state) return {object.Position(), object.Rotation()};
    PhysicsState::Get().Sync();
    return _state->Shown(Time::StepFraction() - static_cast<float>(secondsAgo * Time::StepRate()));
}

void Body::Teleport(Vec3 position, Quat rotation) {
    if (!_state) return object.SetPose(position, rotation);
    PhysicsState::Get().Sync();
    _state->Place({position, rotation}, true);
    MoveWatcher::Ignore ignore;
    _state->Show(1);
}

void Body::Shift(Vec3 by, Quat turn) {
    if (!_state) return object.SetPose(object.Position() + by, turn * object.Rotation());
    PhysicsState::Get().Sync();
    _state->Shift(by, turn);
}

void Body::MoveTo(Vec3 position, Quat rotation) {
    if (_state && _kinematic) _state->target = {position, rotation};
}

// ---- Motion

Vec3 Body::Velocity() const { return _state ? FromBullet(_state->rigid.getLinearVelocity()) : Vec3::Zero; }

void Body::SetVelocity(Vec3 velocity) {
    if (!_state || _kinematic) return;
    _state->rigid.setLinearVelocity(ToBullet(velocity));
    if (velocity != Vec3::Zero) WakeUp();
}

Vec3 Body::AngularVelocity() const {
    return _state ? FromBullet(_state->rigid.getAngularVelocity()) : Vec3::Zero;
}

void Body::SetAngularVelocity(Vec3 velocity) {
    if (!_state || _kinematic) return;
    _state->rigid.setAngularVelocity(ToBullet(velocity));
    if (velocity != Vec3::Zero) WakeUp();
}

Vec3 Body::VelocityAt(Vec3 worldPoint) const {
    return Velocity() + Cross(AngularVelocity(), worldPoint - WorldCenterOfMass());
}

static bool CountsMass(ForceMode mode) { return mode == ForceMode::Force || mode == ForceMode::Impulse; }

static float TimeOf(ForceMode mode) {
    return mode == ForceMode::Force || mode == ForceMode::Acceleration ? Time::StepLength() : 1;
}

void Body::AddForce(Vec3 force, ForceMode mode) {
    if (!_state || _kinematic || force == Vec3::Zero) return;
    _state->push += ToBullet(force * TimeOf(mode) / (CountsMass(mode) ? _mass : 1));
    WakeUp();
}

void Body::AddTorque(Vec3 torque, ForceMode mode) {
    if (!_state || _kinematic || torque == Vec3::Zero) return;
    PhysicsState::Get().Sync(); // the inertia may be out of date
    btVector3 change = ToBullet(torque * TimeOf(mode));
    _state->spin += CountsMass(mode) ? _state->rigid.getInvInertiaTensorWorld() * change : change;
    WakeUp();
}

void Body::AddForceAt(Vec3 force, Vec3 worldPoint, ForceMode mode) {
    if (!CountsMass(mode)) {
        force *= _mass;
        mode = mode == ForceMode::Acceleration ? ForceMode::Force : ForceMode::Impulse;
    }
    AddForce(force, mode);
    AddTorque(Cross(worldPoint - WorldCenterOfMass(), force), mode);
}

void Body::AddExplosionForce(float force, Vec3 center, float radius, float lift, ForceMode mode) {
    if (!_state || _kinematic) return;
    Vec3 middle = WorldCenterOfMass(), struck = middle;
    for (const ColliderState* part : _state->solids)
        if (Vec3 point = part->collider.ClosestPoint(center);
            Distance(point, center) < Distance(struck, center))
            struck = point;
    float share = 1 - Distance(struck, center) / radius;
    Vec3 away = (middle - center + Vec3::Up * lift).Normalized();
    if (share > 0) AddForceAt((away == Vec3::Zero ? Vec3::Up : away) * force * share, struck, mode);
}

// ---- Rest

void Body::Sleep() {
    if (!_state || _kinematic) return;
    PhysicsState::Get().Sync(); // otherwise a pose that was just written would wake the body again
    SetVelocity(Vec3::Zero);
    SetAngularVelocity(Vec3::Zero);
    _state->push = _state->spin = {0, 0, 0};
    _state->rigid.forceActivationState(ISLAND_SLEEPING);
}

void Body::WakeUp() {
    if (_state && !_kinematic) _state->rigid.activate();
}

bool Body::IsAsleep() const { return !_state || !_state->rigid.isActive(); }

void Body::SetSleepSpeed(float speed) {
    _sleepSpeed = speed;
    if (_state) _state->UpdateCalm();
}

// ---- Properties

void Body::SetKinematic(bool kinematic) {
    if (kinematic == _kinematic) return;
    _kinematic = kinematic;
    if (_state) _state->ChangeKind();
}

void Body::SetMass(float kilograms) {
    _mass = std::max(kilograms, LeastMass);
    if (_state) _state->MarkStale();
}

Vec3 Body::WorldCenterOfMass() const {
    if (!_state) return object.ToWorld(_centerOfMass);
    PhysicsState::Get().Sync();
    return FromBullet(_state->rigid.getCenterOfMassPosition());
}

void Body::SetRotationFrozen(bool frozen) {
    _rotationFrozen = frozen;
    if (_state) _state->MarkStale();
}
