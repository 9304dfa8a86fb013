#include "boat/BobbleManager.h"
#include "core/VantelUtils.h"
#include "engine/scene/Time.h"

FIELDS(BobbleManager, _amount, _speed, _damping, _bobbleObjects)

static constexpr float MostAcceleration = 12; // limits the effect of a teleport

void BobbleManager::OnCreate() {
    for (const Ref<Object>& object : _bobbleObjects) _bobbles.push_back({object->LocalRotation()});
}

void BobbleManager::OnEnable() {
    for (Bobble& bobble : _bobbles) bobble.spring = {.rotation = bobble.rest};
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
    for (size_t i = 0; i < _bobbles.size(); i++) {
        auto& [rest, spring] = _bobbles[i];
        Vec3 felt = _bobbleObjects[i]->Parent()->Rotation().Inverse() * acceleration;
        spring.turn = {_speed, _damping};
        spring.targetRotation = Quat::Euler(-felt.z * _amount, 0, felt.x * _amount) * rest;
        spring.Advance(Time::Delta());
        _bobbleObjects[i]->SetLocalRotation(spring.rotation);
    }
}
