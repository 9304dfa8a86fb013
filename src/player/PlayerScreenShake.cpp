#include "player/PlayerScreenShake.h"
#include "GameFramework/Chance.h"
#include "engine/scene/Time.h"
#include "player/Player.h"
#include "player/PlayerCamera.h"
#include "player/PlayerToolMovement.h"

FIELDS(PlayerScreenShake, _player, _metresASecond, _timeBetweenReps, _constantShakeAmount)

void PlayerScreenShake::OnFrame() {
    _spring.Advance(Time::Delta());
    _player->Camera()->SetShakePos({_spring.position.x, _spring.position.y});
    _player->ToolMovement()->SetShakePos(_spring.position);
}

void PlayerScreenShake::Push(Vec2 direction, float force) {
    if (direction == Vec2()) {
        float angle = Chance->Float(0, 2 * Pi);
        direction = {std::cos(angle), std::sin(angle)};
    }
    _spring.velocity += Vec3{direction.x, direction.y, 0} * (force * _metresASecond);
}

void PlayerScreenShake::Shake(float force, int repetitions, Vec2 direction) {
    if (_isConstShaking) return;
    Push(direction, force);
    if (repetitions > 0) Repeat(force, repetitions);
}

void PlayerScreenShake::ShakeAt(Vec3 position, int repetitions, float force, float minRange, float maxRange,
                                Vec2 direction) {
    float distance = Distance(position, _player->Position());
    if (distance <= maxRange)
        Shake(force * (1 - InverseLerp(minRange, maxRange, distance)), repetitions, direction);
}

void PlayerScreenShake::ConstantShake(bool enabled) {
    if (std::exchange(_isConstShaking, enabled) != enabled && enabled) Repeat(_constantShakeAmount, 0);
}

Routine PlayerScreenShake::Repeat(float force, int repetitions) {
    while (_isConstShaking) {
        co_await Seconds{_timeBetweenReps};
        Push({}, force);
    }
    for (int i = 1; i <= repetitions; i++) {
        co_await Seconds{_timeBetweenReps};
        Push({}, force / static_cast<float>(i));
    }
}
