#include "core/PurchaseCommands.h"
#include "boat/Boat.h"
#include "boat/BoatManager.h"
#include "combat/Attachments.h"
#include "combat/Melee.h"
#include "combat/Weapon.h"
#include "core/GameInfo.h"
#include "core/PlayerCommands.h"
#include "core/Server.h"
#include "economy/AttachmentPurchasable.h"
#include "economy/BaitPurchasable.h"
#include "economy/BoatRadarPurchasable.h"
#include "economy/BulletPurchasable.h"
#include "economy/ItemPurchasable.h"
#include "economy/MoneyManager.h"
#include "economy/MotorPurchasable.h"
#include "economy/SharpnessPurchasable.h"
#include "economy/SlotPurchasable.h"
#include "items/ItemManager.h"
#include "player/Player.h"
#include "player/PlayerHolding.h"
#include "player/PlayerInventory.h"
#include "player/PlayerVitals.h"
#include "world/Island.h"

static constexpr float Reach = 6; // metres; the buyer may have moved on since asking

// The first stand in reach that has the goods sells them to this player.
template<class Stand, class Has> static bool IsSold(const Ref<Player>& player, Has has) {
    if (!player || !player->Vitals()->IsAlive() || !Island::CurIsland) return false;
    for (const Stand* stand : Island::CurIsland->object.AllInChildren<Stand>(false)) {
        bool isInReach = PlayerCommands::DistanceOf(*player, stand->object.Position()) < Reach;
        if (isInReach && has(*stand) && stand->SellTo(*player)) return true;
    }
    return false;
}

// A refused purchase uses up the free purchase that an ad has given for it.
template<class Stand, class Has> static bool Buy(const Ref<Player>& player, Has has) {
    if (IsSold<Stand>(player, has)) return true;
    MoneyManager::CancelFreePurchase();
    return false;
}

// What came from an ad sells for no more than an ad for money gives.
static void LimitWorth(Item& item) {
    static constexpr float Most = MoneyManager::MoneyForAd + 0.5f; // the worth is rounded down
    if (auto worth = static_cast<float>(item.TotalWorth()); worth > Most) item.AddBetMultiplier(Most / worth);
}

void PurchaseCommands::BuyItem(Connection sender, uint8_t itemID, Ref<Player> player, Ref<Item> replacedItem,
                               Vec3 pos, Quat rot, bool isFree) {
    const Item* kind = GameInfo::IDToItem(itemID);
    if (!kind || !player->Vitals()->IsAlive() || !PlayerCommands::IsInWorld(pos) ||
        player->Holding()->HeldItem() != replacedItem || !player->Inventory()->CanStorePickup())
        return;
    auto hasIt = [&](const ItemPurchasable& stand) { return stand.Kind().ID() == itemID; };
    if (!(isFree ? sender.IsHost() : IsSold<ItemPurchasable>(player, hasIt))) return;
    if (kind->Get<Weapon>()) Server::Instance->GunsBought++;
    Item* item = ItemManager::SpawnNewItem(kind, pos, rot, player);
    if (isFree) LimitWorth(*item);
    player->Inventory()->UpdateHeldItem();
}

void PurchaseCommands::BuyBait(Ref<Player> player, uint8_t baitIndex, int cost) {
    auto hasIt = [&](const BaitPurchasable& stand) {
        return GameInfo::GetIndexOfBait(stand.Bait()) == baitIndex && stand.GetOffer(*player).price == cost;
    };
    if (!Buy<BaitPurchasable>(player, hasIt)) return;
    player->Inventory()->ServerBoughtBait(baitIndex);
    player->Inventory()->ServerSetCurBait(baitIndex);
}

void PurchaseCommands::UnlockPocket(Ref<Player> player, uint8_t slotIndex) {
    auto isNext = [&](const SlotPurchasable&) { return slotIndex == player->Inventory()->ExtraSlots() + 1; };
    if (Buy<SlotPurchasable>(player, isNext)) player->Inventory()->UnlockExtraPocket(slotIndex);
}

// ---- For the boat

void PurchaseCommands::BuyBoatMotor(Ref<Player> player, uint8_t motorIndex, int cost) {
    auto hasIt = [&](const MotorPurchasable& stand) {
        return stand.MotorIndex() == motorIndex && stand.GetOffer(*player).price == cost;
    };
    if (Buy<MotorPurchasable>(player, hasIt)) BoatManager::Boat->SetMotor(motorIndex);
}

void PurchaseCommands::BuyBoatRadar(Ref<Player> player, int cost) {
    auto hasIt = [&](const BoatRadarPurchasable& stand) { return stand.GetOffer(*player).price == cost; };
    if (Buy<BoatRadarPurchasable>(player, hasIt)) BoatManager::Boat->UnlockBoatRadar();
}

// ---- For the item in the buyer's hands

template<class Tool> static Ref<Player> HolderOf(const Ref<Tool>& tool) {
    bool isInHand = tool && tool->SyncedHolder() && tool->SyncedHolder()->Holding()->HeldItem() == tool;
    return isInHand ? tool->SyncedHolder() : Ref<Player>();
}

void PurchaseCommands::BuyAttachment(Ref<Weapon> weapon, uint8_t attachmentIndex) {
    auto hasIt = [&](const AttachmentPurchasable& stand) {
        return GameInfo::GetIndexOfAttachment(stand.Info()) == attachmentIndex;
    };
    if (Buy<AttachmentPurchasable>(HolderOf(weapon), hasIt))
        weapon->Attachments()->SetAttachment(GameInfo::AllAttachments()[attachmentIndex]);
}

static bool HasAny(const Purchasable&) { return true; }

void PurchaseCommands::BuyBulletUpgrade(Ref<Weapon> weapon) {
    if (Buy<BulletPurchasable>(HolderOf(weapon), HasAny)) weapon->Attachments()->UpgradeBullets();
}

void PurchaseCommands::BuySharpnessUpgrade(Ref<Melee> melee) {
    if (Buy<SharpnessPurchasable>(HolderOf(melee), HasAny)) melee->UpgradeSharpness();
}
