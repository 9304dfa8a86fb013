#pragma once
#include "engine/core/Ref.h"
#include "engine/math/Quat.h"
#include "engine/net/Connection.h"

class Item;
class Melee;
class Player;
class Weapon;

// The host's answers to requests to buy something. The price is that of a stand within the buyer's reach that has the
// goods. Money is only taken when the goods are delivered.
class PurchaseCommands {
public:
    // The goods replace what is in the buyer's hands. Only the host's own client may give items away for free.
    static void BuyItem(Connection sender, uint8_t itemID, Ref<Player> player, Ref<Item> replacedItem,
                        Vec3 pos, Quat rot, bool isFree);
    static void BuyBait(Ref<Player> player, uint8_t baitIndex, int cost);
    static void UnlockPocket(Ref<Player> player, uint8_t slotIndex);

    // ---- For the boat
    static void BuyBoatMotor(Ref<Player> player, uint8_t motorIndex, int cost);
    static void BuyBoatRadar(Ref<Player> player, int cost);

    // ---- For the item in the buyer's hands
    static void BuyAttachment(Ref<Weapon> weapon, uint8_t attachmentIndex);
    static void BuyBulletUpgrade(Ref<Weapon> weapon);
    static void BuySharpnessUpgrade(Ref<Melee> melee);
};
