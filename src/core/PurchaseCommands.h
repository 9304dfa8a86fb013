#pragma once
#include "engine/core/Ref.h"
#include "engine/math/Quat.h"
#include "engine/net/Connection.h"

class Item;
class Melee;
class Player;
class Weapon;

// The host's answers to who wants to buy something. He gets it at the price of a stand that he can reach and that has
// it, or nothing happens: money goes only when the goods come.
class PurchaseCommands {
public:
    // Into the buyer's hands, in place of what is in them. The host's own client may give things away.
    static void BuyItem(Connection sender, uint8_t itemID, Ref<Player> player, Ref<Item> replacedItem,
                        Vec3 pos, Quat rot, bool isFree);
    static void BuyBait(Ref<Player> player, uint8_t baitIndex, int cost);
    static void UnlockPocket(Ref<Player> player, uint8_t slotIndex);

    // ---- For the boat
    static void BuyBoatMotor(Ref<Player> player, uint8_t motorIndex, int cost);
    static void BuyBoatRadar(Ref<Player> player, int cost);

    // ---- For what is in the buyer's hands
    static void BuyAttachment(Ref<Weapon> weapon, uint8_t attachmentIndex);
    static void BuyBulletUpgrade(Ref<Weapon> weapon);
    static void BuySharpnessUpgrade(Ref<Melee> melee);
};
