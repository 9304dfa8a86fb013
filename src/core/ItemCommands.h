#pragma once
#include "engine/core/Ref.h"
#include "engine/math/Quat.h"
#include "engine/net/Connection.h"

class Item;
class Player;
class Radio;
class Tool;
struct BodyPose;

// The host's answers to requests about items: who holds an item, in which slot it is, and who simulates it. A refused
// request changes nothing. Only a refused pick-up is answered, because the player already sees the item in the hands.
class ItemCommands {
public:
    // Puts the item into the player's hands; without a player, the item's holder drops it. `replacedItem` is what the
    // player held before.
    static void SetItemHolder(Ref<Item> item, Ref<Player> player, Ref<Item> replacedItem);
    // Runs on the client whose pick-up was refused.
    static void TargetReconcileRejectedItemPickup(Ref<Item> attemptedItem, Ref<Item> authoritativeHeldItem);

    static void SelectInvSlot(Ref<Player> player, int slot);
    static void PutItemInInventory(Ref<Player> player, Ref<Item> item, uint8_t slot);
    static void RemoveItemFromInventory(Ref<Player> player, Ref<Item> item);
    static void DropAllItems(Ref<Player> player, Vec3 position, Quat rotation);

    // The named peer simulates the item from now on; the second call gives the simulation back to the host.
    static void SetSyncedSimulator(Ref<Item> item, Connection newSimulator);
    static void HandOverItemSimulation(Ref<Item> item);

    // ---- Tools
    // The pose is relative to the holder's view.
    static void UpdateHeldToolPosRot(Ref<Tool> tool, Vec3 position, Quat rotation);
    static void InspectTool(Ref<Tool> tool);
    static void SetRadioFrequency(Ref<Radio> radio, float frequency);

    static void GrillItemInLava(Ref<Item> item);
    static void SetItemSkin(Ref<Item> item, uint8_t toIndex);
    static void UpdateItemPosRot(Ref<Item> item, Connection simulator, BodyPose pose);
};
