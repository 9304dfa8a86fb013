#include "core/ItemCommands.h"
#include "core/PlayerCommands.h"
#include "core/RigidbodySync.h"
#include "core/Server.h"
#include "items/Radio.h"
#include "items/Tool.h"
#include "player/Player.h"
#include "player/PlayerHolding.h"
#include "player/PlayerInventory.h"
#include "player/PlayerToolMovement.h"
#include "player/PlayerVitals.h"

static bool IsThere(const Ref<Item>& item) { return item && !item->IsStopping(); }

bool ItemCommands::MayUse(Connection sender, const Ref<Item>& item) {
    return IsThere(item) && PlayerCommands::MayActFor(sender, item->SyncedHolder());
}

// ---- Hands

void ItemCommands::SetItemHolder(Connection sender, Ref<Item> item, Ref<Player> player,
                                 Ref<Item> replacedItem) {
    if (!IsThere(item)) return;
    if (!player) {
        if (PlayerCommands::MayActFor(sender, item->SyncedHolder())) item->SetSyncedHolder(nullptr, false);
        return;
    }
    if (!PlayerCommands::MayActFor(sender, player)) return;
    PlayerInventory& inventory = *player->Inventory();
    if (!item->CanBeHeldBy(*player)) {
        bool isHis = IsThere(replacedItem) && replacedItem->SyncedHolder() == player;
        Ref<Item> held = isHis ? replacedItem : Ref<Item>(player->Holding()->HeldItem());
        return Server::Instance->TargetReconcileRejectedItemPickup(player->Owner(), item, held);
    }
    inventory.ServerClearHands(item);
    item->SetSyncedHolder(player, false);
    inventory.UpdateHeldItem();
}

void ItemCommands::TargetReconcileRejectedItemPickup(Connection, Ref<Item> attemptedItem,
                                                     Ref<Item> authoritativeHeldItem) {
    if (attemptedItem) attemptedItem->ReconcileLocalHolderWithSyncedHolder();
    if (authoritativeHeldItem) authoritativeHeldItem->ReconcileLocalHolderWithSyncedHolder();
}

// ---- Slots

void ItemCommands::SelectInvSlot(Connection sender, Ref<Player> player, int slot) {
    if (!PlayerCommands::MayActFor(sender, player)) return;
    if (slot < -1 || slot >= player->Inventory()->GetTotalSlots()) return;
    const Item* held = player->Holding()->HeldItem();
    bool isLoose = held && held->SyncedHolder() == player && !player->Inventory()->HasItemInInventory(held);
    if (slot == -1 || (!isLoose && player->Vitals()->IsAlive()))
        player->Inventory()->ServerSetSyncedCurSlot(slot);
}

void ItemCommands::PutItemInInventory(Connection sender, Ref<Player> player, Ref<Item> item, uint8_t slot) {
    if (IsThere(item) && PlayerCommands::MayActFor(sender, player)) player->Inventory()->AddItem(slot, item);
}

void ItemCommands::RemoveItemFromInventory(Connection sender, Ref<Player> player, Ref<Item> item) {
    if (IsThere(item) && PlayerCommands::MayActFor(sender, player) && item->SyncedHolder() == player)
        item->SetSyncedHolder(nullptr, false);
}

void ItemCommands::DropAllItems(Connection sender, Ref<Player> player, Vec3 position, Quat rotation) {
    if (PlayerCommands::MayActFor(sender, player) && PlayerCommands::IsInWorld(position))
        player->Inventory()->ServerDropAll(position, rotation);
}

// ---- Looks

void ItemCommands::GrillItemInLava(Connection sender, Ref<Item> item) {
    if (IsThere(item) && item->RigidbodySync()->SyncedSimulator() == sender && item->Cookness() <= 1)
        item->CookWithlava();
}

void ItemCommands::SetItemSkin(Connection sender, Ref<Item> item, uint8_t toIndex) {
    if (MayUse(sender, item)) item->ServerSetSkin(toIndex);
}

// ---- Bodies

void ItemCommands::SetSyncedSimulator(Connection sender, Ref<Item> item, Connection newSimulator) {
    if (IsThere(item) && newSimulator == sender) item->RigidbodySync()->ServerHandOver(newSimulator);
}

void ItemCommands::HandOverItemSimulation(Connection sender, Ref<Item> item) {
    if (IsThere(item) && item->RigidbodySync()->SyncedSimulator() == sender)
        item->RigidbodySync()->StartSimulateLocal();
}

void ItemCommands::UpdateItemPosRot(Connection sender, Ref<Item> item, Connection simulator, BodyPose pose) {
    if (IsThere(item) && simulator == sender && PlayerCommands::IsInWorld(pose.position))
        item->RigidbodySync()->ServerSetPosRot(sender, pose);
}

// ---- Tools

void ItemCommands::UpdateHeldToolPosRot(Connection sender, Ref<Tool> tool, Vec3 position, Quat rotation) {
    static constexpr float Reach = 3; // metres; nobody holds anything farther away
    if (MayUse(sender, tool) && position.Length() < Reach)
        tool->SyncedHolder()->ToolMovement()->ObserverSetServerHeldToolPosRot(position, rotation);
}

void ItemCommands::InspectTool(Connection sender, Ref<Tool> tool) {
    if (MayUse(sender, tool)) tool->ObserverPlayInspectAnim();
}

void ItemCommands::SetRadioFrequency(Connection sender, Ref<Radio> radio, float frequency) {
    if (MayUse(sender, radio)) radio->SetFrequency(frequency);
}
