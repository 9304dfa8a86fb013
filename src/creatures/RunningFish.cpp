#include "creatures/RunningFish.h"
#include "GameFramework/Chance.h"
#include "core/RigidbodySync.h"
#include "core/VantelUtils.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/scene/Time.h"
#include "player/Player.h"

FIELDS(RunningFish, _runSpeed, _rotSpeed, _maxRandomRot, _randomRotTime, _chasePlayer)

void RunningFish::OnStep() {
    if (IsAlive() && IsWatched()) FindGround();
    _isGrounded &= !IsHooked();
    Fish::OnStep();
}

void RunningFish::UpdateMovement() {
    if (!_isGrounded) return;
    _curRotTime -= Time::StepLength();
    if (_curRotTime <= 0 || _chasePlayer) InitializeMovement();
    Quat facing = Quat::Look(_targetDir, _groundNormal);
    Rig()->SetAngularVelocity(VantelUtils::GetAngularVelocityToTarget(Rig()->Rotation(), facing) * _rotSpeed);
    Vec3 run = object.Forward() * _runSpeed;
    Rig()->SetVelocity({run.x, Rig()->Velocity().y, run.z});
}

void RunningFish::InitializeMovement() {
    _curRotTime = Chance->Float(_randomRotTime);
    Vec3 danger = Player::LocalPlayer ? Player::LocalPlayer->Position() : Vec3();
    Vec3 away = Flat(object.Position() - danger);
    float turn = _chasePlayer ? 0 : Chance->Float(-_maxRandomRot, _maxRandomRot);
    _targetDir = Quat::AngleAxis(turn, Vec3::Up) * away.Normalized();
}
