#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"

class InventorySlot;
class Item;
class Player;
struct InputContext;
struct SavedItem;
struct SavedPlayer;
struct ServerSaveObject;

// What a player carries, slot by slot, which slot is selected, and the baits that it owns. The host keeps it; on every
// peer UpdateHeldItem makes hands and things agree with it.
//
// What is taken first comes loose into the hands. As soon as the host has confirmed it, its new owner's peer asks for a
// slot for it and selects that.
class PlayerInventory : public NetComponent {
    COMPONENT(PlayerInventory, NetComponent)
public:
    static constexpr int SlotCount = 9;
    static inline Static<Event<>> OnAddedToInventory; // of this peer's player: a slot has changed

    // ---- Slots: the first ones are open from the start, the next ones are pockets to be unlocked
    Item* GetItem(int slot) const; // none too where there is no such slot
    int GetTotalSlots() const { return _startingSlots + _extraSlots; }
    uint8_t ExtraSlots() const { return _extraSlots; }
    int GetMaxExtraSlots() const;
    bool CanUnlockMoreSlots() const { return ExtraSlots() < GetMaxExtraSlots(); }
    int GetExtraSlotCost(int pocket) const; // counted from 1
    // An empty one, that one if possible; -1 when all are full.
    int GetOpenSlot(int selected) const;
    bool CanStorePickup() const { return GetOpenSlot(0) >= 0; }
    int GetServerSlotForItem(const Item* item) const; // -1 when it is in none
    bool HasItemInInventory(const Item* item) const { return GetServerSlotForItem(item) >= 0; }
    int SyncedCurSlot() const { return _syncedCurSlot; } // -1: none
    Item* SyncedCurItem() const { return GetItem(_syncedCurSlot); }

    // It is remembered with this player: what it has, and what fell out of its hand as it died.
    bool IsForSave(const Item* item) const;

    // ---- Baits, numbered as in GameInfo::AllBaits; 0 is none
    uint8_t CurBait() const { return _curBait; }
    int GetOwnedBaitAmount(int bait) const { return _ownedBaits.Get(bait - 1); }
    std::vector<uint8_t> GetOwnedBaitIndices() const;
    uint8_t GetNextAvailableBait(bool prev) const;

    // ---- Hands
    // Leaves one thing in the hands: the one taken last if it has no slot yet, else that of the selected slot. On the host
    // everything else goes into a free slot, or is let go. Cheap to call again.
    void UpdateHeldItem();
    // Does the same before the frame is over.
    void Invalidate() { _isStale = true; }

    // ---- The owner's choice. Choosing the selected slot again empties the hands.
    void LocalTrySelectSlot(int slot);
    void ApplySlot(int slot, bool forceSelect);
    int LocalCurSlot() const { return _localCurSlot; }
    void SelectBaitFromUI(uint8_t index);
    // Before an attack: takes the last weapon or the strongest, or empties the hands. What will be in them; none for fists.
    Item* PrepareAttackFromUI();

    // ---- Host only. Whatever can't be done is left undone.
    void AddItem(int slot, Item* item);
    void RemoveItem(const Item* item);
    void ServerSetSyncedCurSlot(int slot) { _syncedCurSlot = slot; }
    // Into a pile.
    void ServerDropAll(Vec3 position, Quat rotation);
    void RestoreHeldItemAfterResurrect(Item* item, int slot);
    void UnlockExtraPocket(int to);
    bool TryUnlockNextSlotFromAd();
    void ServerSetCurBait(int to);
    void ServerBoughtBait(int bait);
    void ServerOnBaitUsed();

protected:
    void OnFrame() override;
    void OnServerStart() override;
    void OnServerStop() override;
    void OnClientStart() override;
    void OnClientStop() override;

private:
    Item* FindLooseItem() const;
    void StoreAllBut(const Item* inHand);
    std::vector<Item*> Belongings() const;

    void LoadFromSave(const SavedPlayer& saved);
    void WriteWorld(ServerSaveObject& world);

    void OnItemsChange(SyncChange, const uint8_t& slot, const Ref<Item>&, const Ref<Item>&, bool asServer);
    void OnCurSlotChange(const int&, const int&, bool) { Invalidate(); }
    void OnExtraSlotsChange(const uint8_t&, const uint8_t&, bool asServer);
    void OnOwnedBaitsChange(SyncChange change, const int&, const int& before, const int& now, bool asServer);

    void StorePickedItem();
    void Store(Item* item, int slot);
    void OnSlotInput(const InputContext& input);
    void OnNoSlotInput(const InputContext& input);
    void OnScrollInput(const InputContext& input);
    void OnChangeBaitInput(const InputContext& input);

    Ref<Player> _player;
    int _startingSlots = 3;
    std::vector<int> _extraSlotCosts;

    SyncMap<uint8_t, Ref<Item>> _items{this, 0, &PlayerInventory::OnItemsChange}; // none: an empty slot
    Sync<int> _syncedCurSlot{this, 1, -1, &PlayerInventory::OnCurSlotChange};
    Sync<uint8_t> _curBait{this, 2};
    Sync<uint8_t> _extraSlots{this, 3, 0, &PlayerInventory::OnExtraSlotsChange};
    SyncList<int> _ownedBaits{this, 4, &PlayerInventory::OnOwnedBaitsChange}; // without the empty one

    bool _isStale = false;

    // ---- The owner's
    int _localCurSlot = -1;
    Ref<Item> _lastSelectedAttackItem;
    Ref<Item> _storing; // the host has been asked for a slot for it
    double _storingUntil = 0;
};
