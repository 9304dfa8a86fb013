#include "devtools/DeveloperKeys.h"
#include "core/ClientSettings.h"
#include "core/OnlineIslandManager.h"
#include "economy/MoneyManager.h"
#include "engine/input/RawInput.h"
#include "player/Player.h"
#include "world/IslandManager.h"

FIELDS(DeveloperKeys)

void DeveloperKeys::OnFrame() {
    Player* player = *Player::LocalPlayer;
    if (!ClientSettings::CheatsEnabled || !player || player->BlockInputs()) return;
    if (RawInput::WentDown("m")) MoneyManager::AddMoney(MoneyManager::CheatMoney, player);
    if (RawInput::WentDown("n")) MoneyManager::RemoveMoney(MoneyManager::CheatMoney, player);
    if (RawInput::WentDown("o") && !IslandManager::IsLoading) OnlineIslandManager::TpToNextIsland(false);
}
