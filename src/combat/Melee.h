#pragma once
#include "items/Tool.h"
#include "player/Strike.h"

struct SharpnessUpgrade {
    RECORD(SharpnessUpgrade)
    int Damage = 10, Cost = 0;
};

// A blade, an axe, an oar: swung as long as the button is held. Each peer swings it when it hears of the blow. Needs the
// clip "Swing". With "SwingBack", a blow comes from either side; a weapon for both hands strikes with the left one then.
class Melee : public Tool {
    COMPONENT(Melee, Tool)
public:
    float AimReach() const override { return _range; }
    uint8_t SharpnessIndex() const { return _syncedSharpnessIndex; }
    const SharpnessUpgrade& GetCurSharpness() const { return _sharpnessUpgrades.at(_syncedSharpnessIndex); }
    // None at the last one, or when the present one has that place.
    const SharpnessUpgrade* GetNextSharpnessUpgrade(uint8_t max) const;
    void UpgradeSharpness(); // host only

    bool UsePunchSoundOnHit = false; // it is blunt

    void PrimaryInput(const InputContext&) override { _holdingAttackInput = _queuedAttack = true; }
    void PrimaryInputCancel(const InputContext&) override { _holdingAttackInput = false; }
    void InspectInput(const InputContext&) override;

    ObserverCall<Ref<Object>, bool, Vec3> ObserverStartAttacking{this, 3, &Melee::ReceiveAttack};

    void OnDrop() override;
    void LoadFromSave(const SavedItem& saved) override;

protected:
    void OnFrame() override;
    void WriteSave(SavedItem& saved) const override;

private:
    bool CanAttack() const;
    Strike Aim() const;
    void StartAttacking(const Strike& strike, bool right);
    void ReceiveAttack(Ref<Object> target, bool right, Vec3 targetHitPoint);
    void HitTarget();

    // ---- Template
    bool _useBothHands = false;              // in turn
    float _range = 2.2f, _hitRadius = 0.25f; // metres
    float _hitOffsetDist = 0.1f;             // the blow ends so many metres before the surface
    float _force = 900;                      // newtons in one step, on things
    std::vector<SharpnessUpgrade> _sharpnessUpgrades;
    // Shares of the clip: when it hits, and from when on the next blow may follow.
    float _hitPercent = 0.35f, _nextAttackPercent = 0.6f;
    std::string _swingSound = "PunchSwoosh", _levelHitSound = "Metal_1";
    float _swingVol = 0.25f, _levelHitSoundVol = 1;

    // ---- State
    Sync<uint8_t> _syncedSharpnessIndex{this, 9};
    std::string_view _swing; // the clip of the last blow
    Strike _strike;
    bool _isAttacking = false, _lastWasRight = false;
    bool _holdingAttackInput = false, _queuedAttack = false;
};
