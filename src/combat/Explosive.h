#pragma once
#include "combat/ExplosionInfo.h"
#include "engine/math/Pose.h"
#include "items/Item.h"

class ParticleSystem;

// Something with a fuse. Who holds it lights it; shots set it off at once, and blasts nearby after a moment. Every peer
// burns the fuse, the host ends it.
class Explosive : public Item {
    COMPONENT(Explosive, Item)
public:
    HeldUses Uses() const override;
    float AimReach() const override { return ThrowReach; }
    void PrimaryInput(const InputContext&) override;
    void InspectInput(const InputContext&) override;
    void OnPickUp() override;
    void OnDrop() override;
    void LocalHit(const Attack& attack) override;

    // From the peer that saw the reason.
    void ForceExplode(Player* playerWhoForced, bool instant);
    const ExplosionInfo* GetExplosionInfo() const override { return &_explosionInfo; }

    // Since which tick; whether it was forced, and at once; by whom.
    ObserverCall<uint32_t, bool, bool, Ref<Player>> ObserverActivate{this, 2, &Explosive::ReceiveActivate};

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnStep() override;

private:
    void Activate(bool forced, bool instant, Player* playerWhoForced);
    void ReceiveActivate(uint32_t tick, bool forced, bool instant, const Ref<Player>& playerWhoForced);
    float BurntPercent() const;
    void MoveLighter();
    void BurnFuse();

    // ---- Template
    bool _activatable = true;
    float _activatedExplosionDelay = 4, _forcedExplosionDelay = 0.3f; // seconds
    Ref<ParticleSystem> _fuse; // moves along the fuse while it burns; a light and a sound may stand below it
    Vec3 _fuseEnd;
    float _fuseLightPercent = 0;    // of the time, until it has caught fire
    Ref<Object> _disableOnActivate; // a pin that is pulled
    // Held beside it, and to the fuse to light that.
    Ref<Object> _lighter;
    float _lighterEquipSpeed = 3; // ways a second, out of the pocket
    Vec3 _lighterStartPos{-0.35f, -0.8f, 0.3f}, _lighterFuseRot{0, 0, -40}; // the pocket, in the view's space
    std::string _activateSoundName = "Ignite";
    float _activateSoundVol = 1;
    ExplosionInfo _explosionInfo;

    // ---- State
    bool _isActivated = false, _hasExploded = false;
    float _timeUntilExplosion = 0;
    Vec3 _fuseOrigPos;
    Pose _lighterOrigPose;
    float _lighterPickupPercent = 0;
    Ref<Player> _playerWhoForcedExplosion;
};
