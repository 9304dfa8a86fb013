#pragma once
#include "combat/Attackable.h"
#include "engine/core/Event.h"
#include "engine/physics/SurfaceGrip.h"
#include "texts/LocalizationManager.h"

class Bird;
class Body;
class Collider;
class FishingRod;
class ImpactSoundType;
class ItemExtraRigidbody;
class Mesh;
class Player;
class RigidbodySync;
class SkinPreset;
struct Contact;
struct ExplosionInfo;
struct HeldUses;
struct InputContext;
struct SavedItem;

// Why a thing goes, which decides how it does.
ENUM(DestroyReason, Default, Water, NPC, Eating, SlotMachine, KilledByBoss, Volcano, Immediate)

// Everything that can be picked up, held, stored, thrown, hooked, cooked, sold and saved. Each kind has a template below
// data/Items, with a number of its own by which messages and saves name it. A name, a model and a number are enough:
//
//     {"base": "Core/Item", "components": {"Item": {"_id": 48, "_nameLocalized": "Crate", "_mesh": "Models/Crate"}}}
//
// How an item gets into somebody's hands, or out of them:
// 1. The player's own peer does it at once (PickUp, Drop) and asks the host.
// 2. The host decides (ItemCommands::SetItemHolder) and writes down who has the item (SyncedHolder).
// 3. Every peer follows that (Holder), unless its own player has done something since.
// 4. PlayerInventory::UpdateHeldItem keeps one thing in the hands and puts the others away; PlayerHolding moves what is in
//    the hands.
class Item : public Attackable {
    COMPONENT(Item, Attackable)
public:
    static constexpr uint8_t NoID = 255;

    Item();
    ~Item() override;

    // ---- The kind
    uint8_t ID() const { return _id; }
    virtual std::string GetName() const { return _nameLocalized.Text(); }
    virtual ::Mesh* Mesh() const { return _mesh; }
    ::Mesh* InventoryMesh() const { return _inventoryMesh ? _inventoryMesh : Mesh(); } // in small pictures
    int Cost() const { return _cost; }                                                 // in shops
    int DefaultWorth() const { return _worth; } // raw, of standard weight
    float Weight() const { return _weight; }    // of the kind; creatures differ
    float ModelHeight() const;                  // of its middle over the ground that it lies on
    float Buoyancy() const { return _buoyancy; }
    virtual Vec3 SideThatFloatsUp() const { return Vec3::Up; }
    bool IgnoredBySeagulls() const { return _ignoredBySeagulls; }
    bool IgnoredByMoneyNpc() const { return _ignoredByMoneyNPC; }
    bool IgnoredByCloseDots() const { return _ignoredByCloseDots; }
    bool IsQuestItem = false;
    const ::ImpactSoundType* ImpactSoundType() const { return _impactSoundType; } // none: it makes no sound

    const ::SkinPreset* SkinPreset() const { return _skinPreset; } // none: it has only the one look

    // ---- In the hands
    Vec3 HeldPos() const { return _heldPos; }
    Vec3 HeldRot() const { return _heldRot; }
    Vec3 DrawAnimStartPos() const { return _drawAnimStartPos; }
    Vec3 DrawAnimStartRot() const { return _drawAnimStartRot; }
    float HoldBobMulti() const { return _holdBobMulti; }
    void SetBobOffset(Vec3 offset); // of the picture alone
    // None: as much as of any other thing.
    std::optional<float> PlayerVelAmount() const {
        return _overridePlayerVelAmount ? std::optional(_playerVelAmount) : std::nullopt;
    }

    // So far one can attack with it, in metres; 0 with what is no weapon.
    virtual float AimReach() const { return 0; }
    static constexpr float ThrowReach = 30; // of what is thrown at a target

    Vec3 InventoryMeshRot() const { return _inventoryMeshRot; } // in pictures of it

    // ---- This one
    float RandomizedWeight() const { return _syncedRandomWeight; }
    uint8_t CurSkin() const { return _curSkin; }
    float Cookness() const { return _cookness; } // 0 raw, 1 done, 2 burnt
    float KillScoreMultiplier() const { return _killScoreMultiplier; }
    void SetKillscoreMultiplier(float to); // host only; the first one stays
    float BettingMultiplier() const { return _bettingMultiplier; }
    void AddBetMultiplier(float multiplier); // host only
    int TotalWorth() const;

    const Ref<::RigidbodySync>& RigidbodySync() const { return _rigSync; }
    const Ref<Body>& Rig() const { return _rig; }
    const std::vector<Ref<ItemExtraRigidbody>>& ExtraRigs() const { return _extraRigs; } // all its bodies
    bool IsColliding() const;
    double TimeOfLastImpact = -1; // that was heard

    // ---- Who has it
    static inline Static<Event<>> OnPickUpItem, OnHookItem; // by this peer's player
    static inline Static<Event<const Item&>> OnTakenByBird;

    const Ref<Player>& SyncedHolder() const { return _syncedHolder.Get().Get(); }
    const Ref<Player>& Holder() const { return _holder; }
    const Ref<Player>& LastHolder() const { return _lastHolder; }
    bool WasHeld() const {
        return _wasHeld;
    } // ever, by someone who may have left; else it belongs to the island
    bool IsInInventory() const { return _isInInventory; } // put away, so that nobody sees it
    const Ref<FishingRod>& AttachedRod() const { return _rodAttachedTo.Get().Get(); }
    const Ref<Bird>& BirdHolder() const { return _birdHolder.Get().Get(); }
    bool IsHooked() const { return AttachedRod().Untyped(); }
    Vec3 AttachBaitOffset() const; // its mouth, or whatever it hangs by
    bool IsCarriedByBird() const { return BirdHolder().Untyped(); }
    bool IsHeldHere() const;  // in the hands of this peer's player
    bool IsFree() const;      // nobody has it, and it stays; it may hang on a hook
    bool IsLeftAlone() const; // not even that, and it can be taken

    // Into a player's hands. Locally: by this peer's own player, who has it at once.
    void PickUp(Player* player, bool calledFromLocal, bool sendToServer);
    // Out of them; locally with a velocity, and a spin in radians a second.
    void Drop(bool calledFromLocal, Vec3 dropForce = {}, Vec3 dropAngForce = {});
    void ThrowTo(Vec3 place); // locally, in a short arc; out of the hands if it is held
    // Into a pocket, and from there to the hands.
    void PutInInventory();
    void SpawnFromInventory();
    // Gives up what this peer did ahead of the host.
    void ReconcileLocalHolderWithSyncedHolder();
    uint32_t PickUpNumber() const { return _pickUpNumber; } // the higher, the later it was taken

    // Host only. Without force no item goes to the dead, or from one player to another.
    void SetSyncedHolder(Player* newHolder, bool forced);
    bool CanBeHeldBy(const Player& player) const;
    void SetAttachedRod(const Ref<FishingRod>& rod) { _rodAttachedTo = rod; }
    void SetBirdHolder(const Ref<Bird>& bird) { _birdHolder = bird; }

    // ---- What can be done with it
    bool IsInteractable() const { return _isInteractable && !_isDestroying; }
    void ToggleInteractable(bool to); // host only
    virtual bool CanPickUp() const { return true; }
    virtual bool CanBeStored() const { return true; } // in an inventory
    virtual bool IsAlive() const { return false; }
    virtual bool IsDrip() const { return false; } // of a rare variant
    // Nobody else may simulate it now.
    virtual bool StaysWithHost() const { return IsCarriedByBird(); }

    // The player looks at it, or no longer.
    void Hover();
    void UnHover();

    // The force pushes the item; only some classes mind the damage.
    void LocalHit(const Attack& attack) override;
    virtual const ExplosionInfo* GetExplosionInfo() const { return nullptr; } // of what can explode
    // One of its bodies touches something, while nobody holds it.
    virtual void OnCollision(const Contact&) {}

    // The holder's input, and what of it buttons offer.
    virtual HeldUses Uses() const;
    virtual void PrimaryInput(const InputContext&) {}
    virtual void PrimaryInputCancel(const InputContext&) {}
    virtual void SecondaryInput(const InputContext&) {}
    virtual void SecondaryInputCanceled(const InputContext&) {}
    virtual void ReloadInput(const InputContext&) {}
    virtual void InspectInput(const InputContext&);

    // It has come into the hands; it is about to leave them. Always in turn.
    virtual void OnPickUp();
    virtual void OnDrop();

    // ---- Water
    bool IsUnderWater() const { return _isUnderWater; }
    void SetUnderWater(bool isUnderWater); // it splashes when it falls in

    // ---- Its end; host only. Everyone sees it go, then it is gone.
    void DestroyItem(DestroyReason reason, uint8_t npcID = NoID);
    // On every peer, while its holder still has it.
    static inline Static<Event<const Item&, DestroyReason>> OnDestroyItem;
    bool IsDestroying() const { return _isDestroying; }

    // ---- Its look; host only
    void CookItem(float amount); // it burns in the end
    void CookWithlava();         // at once, and just right
    void ServerSetSkin(uint8_t to);

    // ---- Saves
    // What is remembered of it; of none, that a hand is empty.
    static SavedItem ItemToSavedItem(uint8_t slot, const Item* item);
    // Each class restores and writes its own part, after that of its base.
    virtual void LoadFromSave(const SavedItem& saved);

protected:
    void OnCreate() override;
    void OnDestroy() override;
    void OnStep() override;
    void OnServerStart() override;

    virtual void WriteSave(SavedItem& saved) const;
    virtual bool PassesPlayers() const { return _playerWhoDropped.Untyped(); }

    Sync<float> _syncedRandomWeight{this, 0, 1};

private:
    void BuildModel();
    void UpdateLayer();
    void UpdateDamping();
    void ForgetThrower();
    void SetColliderMat(bool toHolding);
    void ToggleTrails(bool to);
    void Push(Vec3 velocity); // adds to that of all parts

    void OnSyncedHolderChange(const Ref<Player>& previous, const Ref<Player>& next, bool asServer);
    void OnAttachedRodChange(const Ref<FishingRod>& previous, const Ref<FishingRod>& next, bool asServer);
    void OnIsInteractableChange(const bool& previous, const bool& next, bool asServer);
    void GetAheadOfHost();
    bool IsAheadOfHost() const;

    void OnCurSkinChange(const uint8_t& previous, const uint8_t& next, bool asServer);
    void OnCooknessChange(const float& previous, const float& next, bool asServer);
    void OnBirdHolderChange(const Ref<Bird>& previous, const Ref<Bird>& next, bool asServer);
    void PlayLavaEffects();

    void PlaySplash() const;
    void PlayFarewell(DestroyReason reason) const;
    void ReceiveDestroyItem(DestroyReason reason, uint8_t npcID);
    void GoToMouth(float seconds);

    // ---- Template
    uint8_t _id = NoID;
    LocalizedString _nameLocalized;
    ::Mesh* _mesh = nullptr;
    ::Mesh* _inventoryMesh = nullptr; // of long and thin things, which would be a hair there
    ::ImpactSoundType* _impactSoundType = nullptr;
    ::SkinPreset* _skinPreset = nullptr;
    int _cost = 0, _worth = 0;
    float _weight = 1;       // kg
    float _modelHeight = -1; // less than 0: as its model has it
    float _buoyancy = 1;
    bool _ignoredBySeagulls = true, _ignoredByMoneyNPC = false, _ignoredByCloseDots = false;
    Vec3 _inventoryMeshRot;
    Vec3 _heldPos, _heldRot; // against the place for things in hands, in the view's space
    Vec3 _drawAnimStartPos{0, -1, 0.5f}, _drawAnimStartRot;
    float _holdBobMulti = 1;
    bool _overridePlayerVelAmount = false;       // counts _playerVelAmount
    float _playerVelAmount = 0;                  // share of the holder's velocity that it is given
    Ref<Object> _inHandHolder, _outOfHandHolder; // models for either case, if they differ
    std::vector<Ref<Object>> _trailEffects;      // shown from when the item is dropped until it is picked up

    static inline Static<uint32_t> _pickUps{0}; // of all things, for two may be taken in one frame

    // ---- State
    Sync<uint8_t> _curSkin{this, 1, 0, &Item::OnCurSkinChange};
    Sync<float> _cookness{this, 2, 0, &Item::OnCooknessChange};
    Sync<float> _killScoreMultiplier{this, 3, 1};
    Sync<Ref<FishingRod>> _rodAttachedTo{this, 4, {}, &Item::OnAttachedRodChange};
    Sync<Ref<Player>> _syncedHolder{this, 5, {}, &Item::OnSyncedHolderChange};
    Sync<bool> _isInteractable{this, 6, true, &Item::OnIsInteractableChange};
    Sync<float> _bettingMultiplier{this, 7, 1};
    Sync<Ref<Bird>> _birdHolder{this, 8, {}, &Item::OnBirdHolderChange};
    ObserverCall<DestroyReason, uint8_t> ObserverDestroyItem{this, 0, &Item::ReceiveDestroyItem};
    ObserverCall<> ObserversCookWithLavaEffects{this, 1, &Item::PlayLavaEffects};

    Ref<Body> _rig;
    Ref<::RigidbodySync> _rigSync;
    std::vector<Ref<ItemExtraRigidbody>> _extraRigs;
    std::vector<Ref<Object>> _parts;                              // what is seen and touched of it
    Ref<Object> _model, _grab;                                    // what is seen; where hands find it
    std::vector<std::pair<Ref<Collider>, SurfaceGrip>> _ownGrips; // while it is held, and has another one

    Ref<Player> _holder, _lastHolder;
    Ref<Player> _playerWhoDropped; // and whom it passes through until it is away from there
    uint32_t _pickUpNumber = 0;
    double _aheadOfHostUntil = 0; // real time
    bool _wasHeld = false;
    bool _isInInventory = false;
    bool _hasOutline = false;
    bool _isUnderWater = false;
    double _timeUnderWater = 0; // when it was last
    bool _isDestroying = false;
};
