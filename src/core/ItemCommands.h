#pragma once
#include "engine/core/Ref.h"
#include "engine/math/Quat.h"
#include "engine/net/Connection.h"

class Item;
class Player;
class Radio;
class Tool;
struct BodyPose;

// The host's answers to what clients ask about things: who has them, in which slot, and who moves them. A refused request
// changes nothing. Only a refused pick-up is answered, because the player sees the thing in his hands already.
class ItemCommands {
public:
    // Puts the item into the hands of a player; without a player its holder lets go of it. The replaced item is what the
    // player had in the hands before.
    static void SetItemHolder(Ref<Item> item, Ref<Player> player, Ref<Item> replacedItem);
    // On the client that was refused.
    static void TargetReconcileRejectedItemPickup(Ref<Item> attemptedItem, Ref<Item> authoritativeHeldItem);

    static void SelectInvSlot(Ref<Player> player, int slot);
    static void PutItemInInventory(Ref<Player> player, Ref<Item> item, uint8_t slot);
    static void RemoveItemFromInventory(Ref<Player> player, Ref<Item> item);
    static void DropAllItems(Ref<Player> player, Vec3 position, Quat rotation);

    // The named peer simulates the item from now on; with the second call the host does so again.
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
