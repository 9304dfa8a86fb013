#pragma once
#include "engine/core/Ref.h"
#include "engine/math/Quat.h"
#include "engine/net/Connection.h"

class Item;
class Player;
class Radio;
class Tool;
struct BodyPose;

// The host's answers to what clients ask about things: who has them, in which slot, and who moves them. A refused
// request changes nothing. Only who has a thing in his hands already, and mustn't, is told so.
class ItemCommands {
public:
    // Who acts for its holder does.
    static bool MayUse(Connection sender, const Ref<Item>& item);

    // Into the hands of a player, or out of whoever's has it. The replaced item is what was in them before.
    static void SetItemHolder(Connection sender, Ref<Item> item, Ref<Player> player, Ref<Item> replacedItem);
    // On the client that was refused.
    static void TargetReconcileRejectedItemPickup(Connection, Ref<Item> attemptedItem,
                                                  Ref<Item> authoritativeHeldItem);

    static void SelectInvSlot(Connection sender, Ref<Player> player, int slot);
    static void PutItemInInventory(Connection sender, Ref<Player> player, Ref<Item> item, uint8_t slot);
    static void RemoveItemFromInventory(Connection sender, Ref<Player> player, Ref<Item> item);
    static void DropAllItems(Connection sender, Ref<Player> player, Vec3 position, Quat rotation);

    // The sender moves it from now on; the host does again.
    static void SetSyncedSimulator(Connection sender, Ref<Item> item, Connection newSimulator);
    static void HandOverItemSimulation(Connection sender, Ref<Item> item);

    // ---- Tools
    // In the space of its view.
    static void UpdateHeldToolPosRot(Connection sender, Ref<Tool> tool, Vec3 position, Quat rotation);
    static void InspectTool(Connection sender, Ref<Tool> tool);
    static void SetRadioFrequency(Connection sender, Ref<Radio> radio, float frequency);

    static void GrillItemInLava(Connection sender, Ref<Item> item);
    static void SetItemSkin(Connection sender, Ref<Item> item, uint8_t toIndex);
    static void UpdateItemPosRot(Connection sender, Ref<Item> item, Connection simulator, BodyPose pose);
};
