#include "combat/Melee.h"
#include "GameFramework/Chance.h"
#include "audio/AudioManager.h"
#include "core/SaveRecords.h"
#include "core/Server.h"
#include "effects/ParticleManager.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/core/Format.h"
#include "player/Player.h"
#include "player/PlayerSkills.h"
#include "player/PlayerUI.h"

FIELDS(SharpnessUpgrade, Damage, Cost)
FIELDS(Melee, _useBothHands, _range, _hitRadius, _hitOffsetDist, _force, _sharpnessUpgrades, _hitPercent,
       _nextAttackPercent, _swingSound, _levelHitSound, _swingVol, _levelHitSoundVol, UsePunchSoundOnHit)

void Melee::InspectInput(const InputContext&) {
    if (_isAttacking) return;
    PlayInspectAnim(true);
    PlayerUI::ShowInspectInfo(this, Format("<b>{}</b> {}\n<b>{}</b> {}", SharpnessIndex(),
                                           LocalizationManager::SharpnessLocalized(),
                                           GetCurSharpness().Damage, LocalizationManager::DamageLocalized()));
}

// ---- Blows

bool Melee::CanAttack() const {
    bool isSwinging = !_swing.empty() && Anim().IsPlaying(_swing);
    return !_isAttacking && (!isSwinging || Anim().Progress(_swing) >= _nextAttackPercent);
}

void Melee::OnFrame() {
    if (_isAttacking && Anim().Progress(_swing) >= _hitPercent) HitTarget();
    bool wantsTo = (_holdingAttackInput || _queuedAttack) && IsHeldHere() && !Holder()->BlockInputs();
    if (!wantsTo || !CanAttack()) return;
    _queuedAttack = false;
    Strike strike = Aim();
    bool right = !_useBothHands || !_lastWasRight;
    Server::Instance->MeleeAttack(this, strike.Target, right, strike.Point);
    PlayerSkills::OnAttack(Anim().Length("Swing") * _nextAttackPercent);
    StartAttacking(strike, right);
}

Strike Melee::Aim() const { return Strike::Aim(*Holder(), _range, _hitRadius, _hitOffsetDist); }

void Melee::ReceiveAttack(Ref<Object> target, bool right, Vec3 targetHitPoint) {
    if (Holder() && !IsHeldHere()) StartAttacking({target, targetHitPoint}, right);
}

void Melee::StartAttacking(const Strike& strike, bool right) {
    _strike = strike;
    _lastWasRight = right;
    _isAttacking = true;
    bool isBack = Anim().Length("SwingBack") > 0 && (_useBothHands ? !right : Chance->Int(0, 2) == 0);
    _swing = isBack ? "SwingBack" : "Swing";
    PlayIdleAnim(); // also ends the sounds of inspecting the weapon
    Anim().Play(_swing);
    AudioManager::PlayPlayerClip(_swingSound, Holder(), true, AudioDistance::VeryShort, _swingVol, 0.02f);
}

void Melee::HitTarget() {
    _isAttacking = false;
    if (!Holder()) return;                // the weapon was dropped during the swing
    if (!_strike.Target) _strike = Aim(); // a target may have come into reach since
    if (!_strike.Deal(*Holder(), GetCurSharpness().Damage, _force)) return;
    Vec3 point = _strike.WorldPoint();
    ParticleManager::Play("Dust", point, -Holder()->CamObject()->Forward());
    AudioManager::PlayClipAt(_levelHitSound, point, true, AudioDistance::VeryShort, _levelHitSoundVol, 0.1f);
}

void Melee::OnDrop() {
    _isAttacking = _holdingAttackInput = _queuedAttack = false;
    Tool::OnDrop();
}

// ---- Sharpness

const SharpnessUpgrade* Melee::GetNextSharpnessUpgrade(uint8_t max) const {
    size_t next = _syncedSharpnessIndex + 1u;
    return next <= max && next < _sharpnessUpgrades.size() ? &_sharpnessUpgrades[next] : nullptr;
}

void Melee::UpgradeSharpness() {
    if (GetNextSharpnessUpgrade(UINT8_MAX))
        _syncedSharpnessIndex = static_cast<uint8_t>(_syncedSharpnessIndex + 1);
}

void Melee::LoadFromSave(const SavedItem& saved) {
    Tool::LoadFromSave(saved);
    _syncedSharpnessIndex = saved.Sharpness < _sharpnessUpgrades.size() ? saved.Sharpness : 0;
}

void Melee::WriteSave(SavedItem& saved) const {
    Tool::WriteSave(saved);
    saved.Sharpness = _syncedSharpnessIndex;
}
