#pragma once
#include "combat/WeaponInfo.h"
#include "items/AudioSequence.h"
#include "items/Tool.h"
#include <optional>

class Attachments;
class ParticleSystem;
class Sight;

// A gun. The holder's own peer aims, counts cartridges and shoots; ProjectileManager takes it from there. Others see
// flashes and reloads. What it shoots like is for its template, which needs the clips "Idle", "Fire" and "Reload", and
// may have "FireLast" and "ReloadLast" for the last cartridge.
class Weapon : public Tool {
    COMPONENT(Weapon, Tool)
public:
    // ---- To be read
    int Ammo() const { return _ammo; }    // in the magazine
    bool IsAds() const { return _isAds; } // aims down its sights
    bool IsAiming() const override { return _isAds; }
    float AimSwayMulti() const override;
    float AimReach() const override { return 60; }
    const Ref<::Attachments>& Attachments() const { return _attachments; }
    int Damage() const;
    const WeaponInfo& Info() const { return _weaponInfo; }
    // One pull of the trigger can have sent off shots of these velocities.
    bool ShootsLike(std::span<const Vec3> velocities) const;
    // For the host, once for each shot that a holder reports: false if they come faster than the gun can fire.
    bool CountShot();
    float AdsFov() const;
    float AdsSpeedDamping() const;
    struct ScopeView {
        Vec3 position;   // of the scope in the world
        float posWeight; // 0 shows it where it is, 1 in the middle of the screen
        float scale;
    };
    std::optional<ScopeView> Scope() const; // none while the holder doesn't look through one

    // ---- The holder's input
    HeldUses Uses() const override;
    void PrimaryInput(const InputContext&) override;
    void PrimaryInputCancel(const InputContext&) override { _holdingFireInput = false; }
    void SecondaryInput(const InputContext&) override { SetHoldingAdsInput(true); }
    void SecondaryInputCanceled(const InputContext&) override { SetHoldingAdsInput(false); }
    void ReloadInput(const InputContext&) override;
    void InspectInput(const InputContext&) override;

    // Flash and noise of one shot. Not from the local player: of one that this peer has heard of.
    void ShootEffects(bool fromLocal);
    ObserverCall<> ObserverReload{this, 3, &Weapon::ReceiveReload};
    void OnAttachmentsChange();

    void OnPickUp() override;
    void OnDrop() override;
    void LoadFromSave(const SavedItem& saved) override;

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void WriteSave(SavedItem& saved) const override;

private:
    bool IsFiring() const;
    bool HasCooldown() const;

    // ---- Shooting
    void Shoot();
    void Recoil();
    void SetRecoilSprings();
    void Launch();
    Vec3 GetCrosshairDirection(Vec3 origin) const;
    bool HitWithMuzzle(const Object& muzzle, Vec3 direction) const;
    void AfterShootEffects();

    // ---- Loading
    void LocalReload();
    void Reload();
    void ContinueReload();
    void ReceiveReload();
    void TryRefillAmmo();

    // ---- Aiming
    void SetHoldingAdsInput(bool isHolding);
    void Aim();
    float ScopeCloseness(const Sight& sight) const;
    void ToggleScope(bool to);

    // ---- Template
    Ref<::Attachments> _attachments;
    WeaponInfo _weaponInfo;
    bool _fullAuto = false; // goes on as long as the trigger is held
    bool _canAds = true;
    bool _noShootingDuringShootAnim = false; // as for guns that are worked by hand
    bool _noQueueingShots = false;           // else an early pull of the trigger counts when the gun is ready
    float _timeBetweenShots = 0.15f;         // seconds
    float _projSpeed = 120;                  // m/s
    float _spread = 0.5f;                    // degrees
    int _projectileCountPerShot = 1;
    float _recoilKnockback = 0;    // m/s
    float _modelForwardLength = 1; // from the eye to where shots through a scope begin
    AudioSequence _fireAudioSeq, _fireLastAudioSeq, _reloadAudioSeq, _reloadLastAudioSeq;
    bool _hasLastFireAnim = false, _hasLastReloadAnim = false;
    float _reloadAmmoRefillPercentage = 0.9f; // of the clip
    Ref<ParticleSystem> _casingParticle;
    float _casingParticleDelay = 0;

    // ---- State
    int _ammo = 0;
    std::string_view _reloadClip; // that runs, or ran last
    double _readyAt = 0;
    double _countedUntil = 0; // when the reported shots could have been fired at the latest
    bool _holdingFireInput = false, _holdingAdsInput = false;
    bool _queuedShoot = false, _queueReload = false;
    bool _isReloading = false, _reloadAmmoRefilled = false;
    bool _disabledBeforeShootAnim = false; // laid aside before it was worked
    bool _isAds = false, _looksThroughScope = false;
    float _aimPercent = 0, _refAim = 0;
};
