#include "boat/BobbleManager.h"
#include "core/VantelUtils.h"
#include "engine/scene/Time.h"

FIELDS(BobbleManager, _amount, _speed, _damping, _bobbleObjects)

static constexpr float MostAcceleration = 12; // of a teleport

void BobbleManager::OnCreate() {
    for (const Ref<Object>& bobble : _bobbleObjects)
        _springs.push_back({bobble->LocalRotation(), bobble->LocalRotation(), {}});
}

void BobbleManager::OnEnable() {
    for (Spring& spring : _springs) spring = {spring.rest, spring.rest, {}};
    _previousPosition = object.Position();
    _previousVelocity = {};
}

void BobbleManager::OnLateFrame() {
    if (Time::Delta() <= 0) return;
    Vec3 velocity = (object.Position() - _previousPosition) / Time::Delta();
    Vec3 acceleration =
        VantelUtils::Limited((velocity - _previousVelocity) / Time::Delta(), MostAcceleration);
    _previousPosition = object.Position();
    _previousVelocity = velocity;
    for (size_t i = 0; i < _springs.size(); i++) {
        Object& bobble = *_bobbleObjects[i];
        Vec3 felt = bobble.Parent()->Rotation().Inverse() * acceleration;
        Quat tilt = Quat::Euler(-felt.z * _amount, 0, felt.x * _amount);
        Spring& spring = _springs[i];
        VantelUtils::SimulateSpringRotation(spring.rotation, spring.angularVelocity, tilt * spring.rest,
                                            _speed, _damping);
        bobble.SetLocalRotation(spring.rotation);
    }
}
