#pragma once
#include "economy/casino/RouletteSpin.h"
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"

class BoxCollider;
class Item;

// The last bet at the roulette table.
struct RouletteBet {
    BetColor color = BetColor::Black;
    RouletteThrow start;
    uint32_t tick = 0; // of the throw; 0: there was none yet
    bool isOpen = false;
    double SecondsSinceThrow() const;
    bool operator==(const RouletteBet&) const = default;
    auto Wire() { return std::tie(color, start.seed, start.wheelYaw, tick, isOpen); }
};

// The bank of the roulette table, which is the host's alone. One bets what lies on the table: if the color is right, each
// thing is worth so many times as much, else all are gone. What players see of it is up to LocalCasino.
class CasinoManager : public NetComponent {
    COMPONENT(CasinoManager, NetComponent)
public:
    static int PayoutOf(BetColor color) { return color == BetColor::Green ? 35 : 2; }

    int TotalWorth() const { return _totalWorth; } // of what lies on the table
    bool HasPlacedBet() const { return _totalWorth > 0; }
    const RouletteBet& Bet() const { return _bet; }
    bool IsBetting() const { return _bet->isOpen; }

    // The host's answer to who wants to bet all of it on a color.
    static void PlaceBet(Connection sender, uint8_t betColor);

protected:
    void OnCreate() override { _instance = this; }
    void OnStep() override;

private:
    static inline Static<Ref<CasinoManager>> _instance;

    void SetBetItems();
    bool IsAtTable(Connection sender) const;
    void ServerStartBet(BetColor color);
    void ServerRouletteResult();

    void OnTotalWorthChange(const int& previous, const int& next, bool asServer);
    void OnBetChange(const RouletteBet& previous, const RouletteBet& next, bool asServer);
    void ReceiveResult(BetColor color, bool won);

    Ref<BoxCollider> _betArea;

    Sync<int> _totalWorth{this, 0, 0, &CasinoManager::OnTotalWorthChange};
    Sync<RouletteBet> _bet{this, 1, RouletteBet(), &CasinoManager::OnBetChange};
    ObserverCall<BetColor, bool> BetResultEffects{this, 0, &CasinoManager::ReceiveResult};

    // ---- Host only
    std::vector<Ref<Item>> _itemsToBet;
    BetColor _winColor = BetColor::Black; // of the running bet
    double _secondsToResult = 0;          // from the throw
};
