#include "player/PlayerPunching.h"
#include "audio/AudioManager.h"
#include "core/Server.h"
#include "core/VantelUtils.h"
#include "engine/input/InputActions.h"
#include "engine/scene/Time.h"
#include "items/Item.h"
#include "player/Player.h"
#include "player/PlayerHolding.h"
#include "player/PlayerSkills.h"

FIELDS(PlayerPunching, _player, _range, _hitRadius, _damage, _force, _armLength, _hitOffsetDist,
       _moveForwardSpeed, _returnSpeed, _moveForwardCurve, _levelHitSound, _levelHitSoundVol)

static constexpr Vec3 EndOfBlow{0.05f, -0.09f, 0}; // of the right fist, relative to the middle of the view
static constexpr Vec3 HitRot{0, -105, 40};         // of the right fist, bent back to show more than the wrist

void PlayerPunching::OnClientStart() {
    if (IsOwner()) InputActions::Get("PlayerLeftClick").OnPerformed.Add(this, &PlayerPunching::OnAttack);
}

void PlayerPunching::OnClientStop() {
    if (IsOwner()) InputActions::RemoveAll(this);
}

// ---- The owner's decisions

bool PlayerPunching::MayPunch() const {
    return IsOwner() && !_player->HandsAreBusy() && !_player->Holding()->HeldItem();
}

void PlayerPunching::OnAttack(const InputContext&) { _queuedPunch = _keepsPunching = MayPunch(); }

bool PlayerPunching::HasFreeFist() const {
    const auto& [right, left] = _fists;
    return !right.isAttacking && !left.isAttacking && (right.way == 0 || left.way == 0);
}

Strike PlayerPunching::Aim() const { return Strike::Aim(*_player, _range, _hitRadius, _hitOffsetDist); }

void PlayerPunching::OnFrame() {
    // A player who has just slapped a friend back to life still holds the button. That mustn't start a fight.
    _keepsPunching &= InputActions::Get("PlayerLeftClick").IsPressed() && !_player->Holding()->HeldItem();
    if ((_queuedPunch || _keepsPunching) && MayPunch() && HasFreeFist()) {
        _queuedPunch = false;
        Strike strike = Aim();
        Server::Instance->Punch(_player, strike.Target, !_lastWasRight, strike.Point);
        PlayerSkills::OnAttack(1 / _moveForwardSpeed);
        StartPunching(strike.Target, !_lastWasRight, strike.Point);
    }
    for (Fist& fist : _fists) Advance(fist);
}

// ---- The fists, on every peer

void PlayerPunching::StartPunching(Ref<Object> target, bool right, Vec3 targetHitPoint) {
    _lastWasRight = right;
    Fist& fist = _fists[right ? 0 : 1];
    fist.isAttacking = true;
    fist.strike = {target, targetHitPoint};
    AudioManager::PlayPlayerClip("PunchSwoosh", _player, true, AudioDistance::VeryShort);
}

void PlayerPunching::Advance(Fist& fist) {
    if (!fist.isAttacking) {
        fist.way = std::max(fist.way - _returnSpeed * Time::Delta(), 0.0f);
        return;
    }
    fist.way = std::min(fist.way + _moveForwardSpeed * Time::Delta(), 1.0f);
    if (fist.way < 1) return;
    fist.isAttacking = false;
    HitTarget(fist);
}

void PlayerPunching::HitTarget(Fist& fist) {
    if (!fist.strike.Target) fist.strike = Aim(); // a target may have come into reach since
    if (fist.strike.Deal(*_player, _damage, _force))
        AudioManager::PlayClipAt(_levelHitSound, fist.strike.WorldPoint(), true, AudioDistance::VeryShort,
                                 _levelHitSoundVol);
}

float PlayerPunching::Way(bool right) const { return _moveForwardCurve(_fists[right ? 0 : 1].way); }

Pose PlayerPunching::Target(bool right) const {
    float side = right ? 1.0f : -1.0f;
    const Strike& strike = _fists[right ? 0 : 1].strike;
    Vec3 end = Vec3::Forward * _armLength;
    if (strike.Target)
        end = VantelUtils::Limited(_player->Eyes().Inverse() * strike.WorldPoint(), _armLength);
    end.z = std::max(end.z, _hitOffsetDist);
    return {end + Vec3{EndOfBlow.x * side, EndOfBlow.y, 0}, Quat::Euler(HitRot * side)};
}
