#include "economy/MoneyManager.h"
#include "GameFramework/Setter.h"
#include "audio/AudioManager.h"
#include "core/ClientSettings.h"
#include "core/SaveManager.h"
#include "engine/input/RawInput.h"
#include "hud/PlayerUI.h"
#include "items/Item.h"
#include "player/Player.h"

FIELDS(MoneyManager)

static constexpr int StartMoney = 2, CheatMoney = 99999;

void MoneyManager::OnCreate() {
    Setter::SetSingleInstance(Instance, this);
    SaveSource::OnWriteWorld->Add(this, &MoneyManager::WriteWorld);
}

void MoneyManager::OnServerStart() {
    if (SaveManager::CurServerSave)
        _money = std::max(SaveManager::CurServerSave->Money, 0);
    else
        _money = ClientSettings::CheatsEnabled ? CheatMoney : StartMoney;
}

void MoneyManager::WriteWorld(ServerSaveObject& world) { world.Money = _money; }

int MoneyManager::Money() { return Instance ? Instance->_money.Get() : 0; }

// ---- On the host

void MoneyManager::AddMoney(int amount, Player* player) {
    if (IsHost()) Instance->Change(std::abs(int64_t{amount}), player);
}

void MoneyManager::RemoveMoney(int amount, Player* player) {
    if (IsHost()) Instance->Change(-std::abs(int64_t{amount}), player);
}

void MoneyManager::SellItem(const Item& item) { AddMoney(item.TotalWorth(), item.LastHolder()); }

void MoneyManager::Change(int64_t by, const Ref<Player>& player) {
    _money = static_cast<int>(std::clamp<int64_t>(_money + by, 0, INT32_MAX));
    ObserverMoneySound(by > 0, player);
}

// ---- Everywhere

void MoneyManager::OnChangeMoney(const int& previous, const int& next, bool asServer) {
    if (asServer || IsInitialReport()) return;
    OnItemSold();
    PlayerUI::SetMoney(next, std::abs(next - previous), next > previous);
}

void MoneyManager::MoneySound(bool increase, Ref<Player> player) {
    AudioManager::PlayRandomPlayerClip(increase ? "Sell_0" : "Buy_0", 1, 3, player, false,
                                       AudioDistance::Long, 0.35f, 0.1f);
}

void MoneyManager::OnFrame() {
    Player* player = *Player::LocalPlayer;
    if (!ClientSettings::CheatsEnabled || !player || player->BlockInputs()) return;
    if (RawInput::WentDown("m")) AddMoney(CheatMoney, player);
    if (RawInput::WentDown("n")) RemoveMoney(CheatMoney, player);
}
