#include "creatures/bosses/CrabArms.h"
#include "GameFramework/Chance.h"
#include "audio/AudioManager.h"
#include "core/PlayerManager.h"
#include "creatures/bosses/BossManager.h"
#include "creatures/bosses/Spidercrab.h"
#include "engine/animation/IK.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "engine/scene/Tween.h"
#include "player/Player.h"

FIELDS(CrabArms, _restingPos, _stunnedPos, _raisedPos, _idleArmForce, _stunRecoveryTime, _reach, _clawLength,
       _raiseTime, _attackMoveTime, _attackDelay, _damage, _hitRadius, _snipRot, _snipTime)

static constexpr float Sway = 0.06f, SwaySpeed = 2.5f; // of idle claws

void CrabArms::OnStart() {
    _spiderCrab = Get<Spidercrab>();
    for (Arm* arm : {&_right, &_left}) {
        bool isRight = arm == &_right;
        arm->ik = object.FindBelow(isRight ? "Claw_R" : "Claw_L")->Add<IK>();
        arm->finger = object.FindBelow(isRight ? "Finger_R" : "Finger_L");
        arm->ik->Target->SetPosition(InWorld(*arm, _restingPos));
    }
}

// ---- On the host

bool CrabArms::MayAttack() const {
    return Time::Now() >= _nextAttack && _spiderCrab->IsAlive() && !_spiderCrab->IsHooked() &&
           _spiderCrab->CurState() != CrabState::Stunned &&
           Time::Now() > _spiderCrab->TimeOfLastStun() + _stunRecoveryTime;
}

void CrabArms::OnStep() {
    if (!IsServer() || !MayAttack()) return;
    Player* player = FindPlayerInReach();
    if (!player) return;
    _nextAttack = Time::Now() + _raiseTime + _attackMoveTime + Chance->Float(_attackDelay);
    ObserverAttackTarget(player, object.ToLocal(player->Position()).x > 0);
}

Player* CrabArms::FindPlayerInReach() const {
    Player* player = PlayerManager::GetNearestAlivePlayer(object.Position());
    if (!player || Distance(player->Position(), object.Position()) > _reach) return nullptr;
    return object.ToLocal(player->Position()).z > 0 ? player : nullptr;
}

void CrabArms::Hurt(Player& player, Vec3 place) const {
    if (Distance(player.Position(), place) > _hitRadius) return;
    BossManager::HitPlayer(player, _damage, object.Position());
}

// ---- On every peer

Routine CrabArms::AttackTarget(Ref<Player> player, bool right) {
    Arm& arm = right ? _right : _left;
    if (!arm.ik) co_return; // this peer has just joined: the call came before the start hook
    Object* claw = arm.ik->Target;
    arm.isStriking = true;
    arm.opening = _snipRot;
    if (player) arm.aim = player->Position();
    Tween::Cancel(claw);
    Tween::Move(claw, InWorld(arm, _raisedPos), _raiseTime).Ease(Ease::OutQuad);
    co_await Seconds{_raiseTime};
    if (player && _spiderCrab->IsAlive()) {
        Vec3 place = arm.aim = player->Position();
        Vec3 way = (place - claw->Position()).Normalized();
        Tween::Move(claw, place - way * _clawLength, _attackMoveTime).Ease(Ease::OutQuad);
        co_await Seconds{_attackMoveTime};
        Snip(arm);
        if (IsServer() && player) Hurt(*player, place);
    }
    arm.isStriking = false;
}

void CrabArms::Snip(Arm& arm) {
    AudioManager::PlayRandomClipAt("SpiderCrabSnip_V", 1, 2, arm.ik->Target->Position(), true,
                                   AudioDistance::Short, 1, 0.1f);
    Tween::Value(arm.finger, arm.opening, 0, _snipTime, [&arm](float angle) {
        arm.opening = angle;
    }).Ease(Ease::InQuad);
}

Vec3 CrabArms::InWorld(const Arm& arm, Vec3 rightOnes) const {
    return object.ToWorld({rightOnes.x * arm.side, rightOnes.y, rightOnes.z});
}

void CrabArms::OnLateFrame() {
    for (Arm* arm : {&_right, &_left}) {
        if (!arm->isStriking) Rest(*arm);
        Object& claw = arm->ik->object;
        Vec3 way = arm->aim - arm->ik->Target->Position();
        claw.SetRotation(Slerp(claw.Rotation(), Quat::Look(way, object.Up()), 12 * Time::Delta()));
        arm->finger->SetLocalRotation(Quat::Euler(0, -arm->side * arm->opening, 0));
    }
}

void CrabArms::Rest(Arm& arm) const {
    CrabState state = _spiderCrab->CurState();
    bool isWeak = state == CrabState::Stunned || _spiderCrab->IsDead() ||
                  Time::Now() < _spiderCrab->TimeOfLastStun() + _stunRecoveryTime;
    Vec3 rest = isWeak ? _stunnedPos : state == CrabState::Attacking ? _raisedPos : _restingPos;
    if (!isWeak) rest.y += Sway * static_cast<float>(std::sin(Time::Now() * SwaySpeed + arm.side));
    Object& target = *arm.ik->Target;
    target.SetPosition(Lerp(target.Position(), InWorld(arm, rest), _idleArmForce * Time::Delta()));
    arm.aim = InWorld(arm, rest + Vec3{-0.4f, isWeak ? -0.6f : 0, 1.5f});
    arm.opening =
        Lerp(arm.opening, state == CrabState::Attacking ? _snipRot : _snipRot / 3, 5 * Time::Delta());
}
