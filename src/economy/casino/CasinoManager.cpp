#include "economy/casino/CasinoManager.h"
#include "GameFramework/Chance.h"
#include "core/GameInfo.h"
#include "core/PlayerManager.h"
#include "economy/casino/LocalCasino.h"
#include "engine/net/Network.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "items/ItemManager.h"
#include "player/DeadPlayer.h"
#include "player/Player.h"

FIELDS(CasinoManager, _betArea)

static constexpr float Reach = 6;     // metres from the table
static constexpr int MostStakes = 64; // parts of things

double RouletteBet::SecondsSinceThrow() const {
    return tick == 0 ? std::numeric_limits<double>::infinity() : Network::SecondsSince(tick);
}

void CasinoManager::OnStep() {
    if (!IsServer()) return;
    if (!IsBetting())
        SetBetItems();
    else if (_bet->SecondsSinceThrow() >= _secondsToResult)
        ServerRouletteResult();
}

// ---- The stakes

void CasinoManager::SetBetItems() {
    const Object& area = _betArea->object;
    Hit hits[MostStakes];
    _itemsToBet.clear();
    int64_t worth = 0;
    for (const Hit& hit : Physics::OverlapBox(hits, area.ToWorld(_betArea->Center()), _betArea->Size(),
                                              area.Rotation(), GameInfo::Instance->ItemLayer)) {
        Ref<Item> item = ItemManager::Get(*hit.collider);
        if (!item || !item->IsLeftAlone() || item->IsAlive() || item->object.Get<DeadPlayer>()) continue;
        if (std::find(_itemsToBet.begin(), _itemsToBet.end(), item) != _itemsToBet.end()) continue;
        _itemsToBet.push_back(item);
        worth += item->TotalWorth();
    }
    _totalWorth = static_cast<int>(std::min<int64_t>(worth, INT32_MAX));
}

bool CasinoManager::IsAtTable(Connection sender) const {
    return std::any_of(PlayerManager::AlivePlayers->begin(), PlayerManager::AlivePlayers->end(),
                       [&](const Ref<Player>& player) {
                           return player && player->Owner() == sender &&
                                  Distance(player->Position(), object.Position()) < Reach;
                       });
}

// ---- A bet

void CasinoManager::PlaceBet(Connection sender, uint8_t betColor) {
    CasinoManager* table = *_instance;
    if (!table || !table->IsServer() || !table->HasPlacedBet() || table->IsBetting()) return;
    if (table->IsAtTable(sender))
        table->ServerStartBet(
            static_cast<BetColor>(std::min(betColor, static_cast<uint8_t>(BetColor::Green))));
}

// The ball rolls for everyone in the same way, so that the host knows at once where it will lie.
void CasinoManager::ServerStartBet(BetColor color) {
    for (const Ref<Item>& item : _itemsToBet)
        if (item) item->ToggleInteractable(false);

    RouletteSpin last(_bet->start);
    last.AdvanceTo(_bet->SecondsSinceThrow());
    RouletteThrow start{Chance->Next(), last.WheelYaw()};
    RouletteSpin spin(start);
    _secondsToResult = spin.AdvanceToResult();
    _winColor = spin.GetRouletteColorFromBall();
    _bet = RouletteBet{color, start, Network::Tick(), true};
}

void CasinoManager::ServerRouletteResult() {
    bool won = _winColor == _bet->color;
    BetResultEffects(_bet->color, won);
    for (const Ref<Item>& item : _itemsToBet) {
        if (!item) continue;
        item->ToggleInteractable(true);
        if (won)
            item->AddBetMultiplier(static_cast<float>(PayoutOf(_winColor)));
        else
            item->DestroyItem(DestroyReason::Default);
    }
    RouletteBet bet = _bet;
    bet.isOpen = false;
    _bet = bet;
    SetBetItems();
}

// ---- What everyone sees

void CasinoManager::OnTotalWorthChange(const int&, const int& next, bool asServer) {
    if (!asServer) object.Get<LocalCasino>()->SetTotalWorthText(next);
}

void CasinoManager::OnBetChange(const RouletteBet& previous, const RouletteBet& next, bool asServer) {
    if (asServer) return;
    auto* table = object.Get<LocalCasino>();
    if (next.isOpen && next.tick != previous.tick) table->OnRouletteStart(next.color);
    table->UpdateButtons();
}

void CasinoManager::ReceiveResult(BetColor color, bool won) {
    object.Get<LocalCasino>()->OnRouletteEnd(color, won);
}
