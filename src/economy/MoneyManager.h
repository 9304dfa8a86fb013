#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"

class Item;
class Player;
struct ServerSaveObject;

// The purse that all players of a world share. Everyone can read it; only the host puts money in or takes it out, and
// whoever sells or buys is heard doing so. On a client the functions that change it do nothing.
//
//     if (!MoneyManager::CanAfford(cost)) return;
//     MoneyManager::RemoveMoney(cost, buyer);
class MoneyManager : public NetComponent {
    COMPONENT(MoneyManager, NetComponent)
public:
    static inline Static<Ref<MoneyManager>> Instance;

    static constexpr int CheatMoney = 99999; // what developers begin with, and get by a key
    static int Money();                      // 0 outside of a session
    static bool CanAfford(int cost) { return FreePurchaseCharges > 0 || cost <= Money(); }
    // On every peer, whenever there is more or less than before.
    static inline Static<Event<>> OnItemSold;

    // ---- Host only. The player is whoever gets or spends it; none: nobody hears it.
    static void AddMoney(int amount, Player* player);
    static void RemoveMoney(int amount, Player* player); // as far as there is any
    // Pays for a thing; whoever calls takes it away.
    static void SellItem(const Item& item);
    // What is bought next costs nothing. Whoever refuses to sell it takes that back.
    static void GrantNextPurchaseFree();
    static void CancelFreePurchase();
    static inline SessionStatic<int> FreePurchaseCharges{0};

protected:
    void OnCreate() override;
    void OnServerStart() override;

private:
    static bool IsHost() { return Instance && Instance->IsServer(); }
    void Change(int64_t by, const Ref<Player>& player);
    void WriteWorld(ServerSaveObject& world);
    void OnChangeMoney(const int& previous, const int& next, bool asServer);
    void MoneySound(bool increase, Ref<Player> player);
    void ShowSale(Vec3 place, int worth);

    Sync<int> _money{this, 0, 0, &MoneyManager::OnChangeMoney};
    ObserverCall<bool, Ref<Player>> ObserverMoneySound{this, 0, &MoneyManager::MoneySound};
    ObserverCall<Vec3, int> ObserverSale{this, 1, &MoneyManager::ShowSale};
};
