#pragma once
#include "engine/math/Curve.h"
#include "engine/net/NetComponent.h"

class Interactable;
class Item;
class Melee;
class NPC;
class Player;
class Weapon;
struct InputContext;

// A player's hands. On every peer they know what is in them. On the owner's they find what the player looks at, take it,
// carry it as a real thing that pulls towards its place in the view, and drop or throw it: the longer the drop is held,
// the further.
class PlayerHolding : public NetComponent {
    COMPONENT(PlayerHolding, NetComponent)
public:
    static constexpr int LateOrder = 10; // the view has bobbed by then

    const Ref<Item>& HeldItem() const { return _heldItem; }
    Weapon* HeldGun() const;      // none if it is something else
    Melee* HeldMelee() const;     // the same
    void SetHeldItem(Item* item); // by the inventory, which knows best
    // Where things are drawn from, against the player.
    Vec3 ItemDrawStartPos() const { return _itemDrawStartPos; }

    // ---- Owner only
    const Ref<Item>& GrabbableItem() const { return _grabbableItem; } // looked at
    const Ref<Interactable>& CurrentInteractable() const { return _interactable; }
    // Takes or uses what is looked at.
    void TryInteractFromUI();
    bool CanInteract() const; // with what is looked at
    void TryPickUpFromUI(Item* item);
    void BeginDropFromUI();
    void FinishDropFromUI();
    void FeedDropFromUI();                             // to the islander who is looked at
    float DropCharge() const { return _curDropForce; } // 0..1
    float DrawnBack() const;                           // metres, before a throw
    bool IsChargingDrop() const { return _isHoldingDrop && _curDropForce >= _startDropForceDelay; }

protected:
    void OnFrame() override;
    void OnLateFrame() override;
    void OnStep() override;
    void OnClientStart() override;
    void OnClientStop() override;

private:
    void OnPickUpInput(const InputContext&) { TryInteractFromUI(); }
    void OnDropInput(const InputContext&) { BeginDropFromUI(); }
    void OnDropInputEnd(const InputContext&) { FinishDropFromUI(); }
    template<auto Use, bool AlsoBlocked = false> void OnItemInput(const InputContext& input);

    void LookAround();
    float StraightAhead(Vec3 place) const;
    Item* ScanForGrabbableItem() const;
    Interactable* ScanForInteractable() const;
    const NPC* WhoWantsHeldItem() const; // of those who are looked at
    bool IsInSight(Vec3 place) const;
    void LookAt(Item* item, Interactable* interactable);

    void FollowHoldPose();

    // ---- Template; metres and seconds
    Ref<Player> _player;
    float _grabRange = 3, _grabRadius = 0.35f;
    Vec3 _jointTargetTargetOffset{0.35f, -0.35f, 0.8f}; // the place for things in hands, in the view's space
    float _itemMoveToHoldPointSpeed = 14, _itemRotateToHoldRotSpeed = 12; // of the way, a second
    float _maxItemMoveSpeed = 8; // or what is let go on its way to the hand would fly off
    float _maxItemMoveSpeedWhenColliding = 5, _maxItemRotSpeedWhenColliding = 6;
    float _playerVelAmount = 0.9f,
          _playerVelSmoothing = 0.05f; // share of the player's velocity that things are given
    float _bobSprintMulti = 1.5f, _bobSprintMultiSpeed = 4;
    float _maxItemDistToUnstuck = 2.5f, _timeUntilAllowUnstuck = 1; // further away they are brought back
    float _pickUpSpeed = 3;                                         // with which the pull grows, a second
    float _maxDropForce = 14, _timeUntilMaxDropForce = 0.9f;
    float _startDropForceDelay = 0.2f; // share of the charge below which a thing is only let go
    float _dropForcePosOffset = 0.35f; // how far it is drawn back before the throw
    Curve _dropForcePosOffsetSpeedCurve = Curve::EaseInOut(0, 0, 1, 1);
    Vec3 _itemDrawStartPos{0, -0.4f, 0.3f};

    // ---- State
    Ref<Item> _heldItem;
    Ref<Item> _grabbableItem;
    Ref<Interactable> _interactable;
    double _timeOfPickUp = 0;
    float _curHoldPercent = 0;
    Vec3 _playerVel, _playerVelChange;
    Vec3 _bobOffset;
    float _curSprintPercent = 1;
    bool _isHoldingDrop = false;
    float _curDropForce = 0;
};
