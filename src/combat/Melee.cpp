#include "combat/Melee.h"
#include "audio/AudioManager.h"
#include "core/GameInfo.h"
#include "core/SaveRecords.h"
#include "core/Server.h"
#include "effects/ParticleManager.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/core/Format.h"
#include "engine/physics/Collider.h"
#include "player/Player.h"
#include "player/PlayerSkills.h"
#include "player/PlayerUI.h"
#include "player/Strike.h"

FIELDS(SharpnessUpgrade, Damage, Cost)
FIELDS(Melee, _range, _hitRadius, _force, _sharpnessUpgrades, _hitPercent, _nextAttackPercent, _swingSound,
       _levelHitSound, _swingVol, _levelHitSoundVol, UsePunchSoundOnHit)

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
    Server::Instance->MeleeAttack(this, !_comesFromOtherSide);
    PlayerSkills::OnAttack(Anim().Length("Swing") * _nextAttackPercent);
    StartAttacking(!_comesFromOtherSide);
}

void Melee::ReceiveAttack(bool fromOtherSide) {
    if (Holder() && !IsHeldHere()) StartAttacking(fromOtherSide);
}

void Melee::StartAttacking(bool fromOtherSide) {
    _comesFromOtherSide = fromOtherSide;
    _swing = fromOtherSide && Anim().Length("SwingBack") > 0 ? "SwingBack" : "Swing";
    _isAttacking = true;
    Anim().Play(_swing);
    AudioManager::PlayPlayerClip(_swingSound, Holder(), true, AudioDistance::VeryShort, _swingVol, 0.02f);
}

void Melee::HitTarget() {
    _isAttacking = false;
    if (!Holder()) return; // dropped during the swing
    Hit hit = Strike::Find(*Holder(), _range, _hitRadius);
    if (!hit) return;
    Strike::Deal(hit, *Holder(), GetCurSharpness().Damage, _force);
    if (!GameInfo::Instance->LevelLayer.Has(hit.collider->object.Layer())) return;
    ParticleManager::Play("Dust", hit.point, hit.normal);
    AudioManager::PlayClipAt(_levelHitSound, hit.point, true, AudioDistance::VeryShort, _levelHitSoundVol,
                             0.1f);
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
