#include "player/PlayerPunching.h"
#include "audio/AudioManager.h"
#include "core/Server.h"
#include "creatures/Creature.h"
#include "engine/input/InputActions.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Time.h"
#include "items/Item.h"
#include "items/ItemManager.h"
#include "player/Player.h"
#include "player/PlayerHolding.h"
#include "player/PlayerSkills.h"
#include "player/Strike.h"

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

void PlayerPunching::OnAttack(const InputContext&) { _queuedPunch = MayPunch(); }

bool PlayerPunching::HasFreeFist() const {
    const auto& [right, left] = _fists;
    return !right.isAttacking && !left.isAttacking && (right.way == 0 || left.way == 0);
}

void PlayerPunching::OnFrame() {
    bool goesOn = _queuedPunch || InputActions::Get("PlayerLeftClick").IsPressed();
    if (IsOwner() && goesOn && MayPunch() && HasFreeFist()) {
        _queuedPunch = false;
        Server::Instance->Punch(_player, !_lastWasRight);
        PlayerSkills::OnAttack(1 / _moveForwardSpeed);
        StartPunching(!_lastWasRight);
    }
    for (Fist& fist : _fists) Advance(fist);
}

// ---- The fists, on every peer

void PlayerPunching::StartPunching(bool right) {
    _lastWasRight = right;
    Fist& fist = _fists[right ? 0 : 1];
    fist.isAttacking = true;
    Hit ahead = Strike::Find(*_player, _range, _hitRadius);
    fist.reach = ahead ? std::min(ahead.distance - _hitOffsetDist, _armLength) : _armLength;
    AudioManager::PlayPlayerClip("PunchSwoosh", _player, true, AudioDistance::VeryShort, 0.25f, 0.02f);
}

void PlayerPunching::Advance(Fist& fist) {
    if (!fist.isAttacking) {
        fist.way = std::max(fist.way - _returnSpeed * Time::Delta(), 0.0f);
        return;
    }
    fist.way = std::min(fist.way + _moveForwardSpeed * Time::Delta(), 1.0f);
    if (fist.way < 1) return;
    fist.isAttacking = false;
    HitTarget();
}

// Hits what is in the way now, which may differ from what was there when the blow began.
void PlayerPunching::HitTarget() {
    Hit hit = Strike::Find(*_player, _range, _hitRadius);
    if (!hit) return;
    Strike::Deal(hit, *_player, _damage, _force);
    const Item* item = ItemManager::Get(*hit.collider);
    if (item && !item->Get<Creature>()) return; // items play their own sound of the impact
    bool isFlesh = item || hit.collider->object.Tag() == "Player";
    AudioManager::PlayClipAt(isFlesh ? "FishPunchHit" : _levelHitSound, hit.point, true,
                             AudioDistance::VeryShort, isFlesh ? 1 : _levelHitSoundVol, 0.1f);
}

float PlayerPunching::Way(bool right) const { return _moveForwardCurve(_fists[right ? 0 : 1].way); }

Pose PlayerPunching::Target(bool right) const {
    float side = right ? 1.0f : -1.0f;
    Vec3 end{EndOfBlow.x * side, EndOfBlow.y, std::max(_fists[right ? 0 : 1].reach, _hitOffsetDist)};
    return {end, Quat::Euler(HitRot * side)};
}
