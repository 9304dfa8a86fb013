#include "devtools/DeveloperKeys.h"
#include "core/ClientSettings.h"
#include "core/OnlineIslandManager.h"
#include "core/PlayerManager.h"
#include "economy/MoneyManager.h"
#include "engine/input/RawInput.h"
#include "engine/net/Network.h"
#include "engine/scene/Time.h"
#include "hud/HudCanvases.h"
#include "player/Player.h"
#include "player/PlayerVitals.h"
#include "world/IslandManager.h"

FIELDS(DeveloperKeys)

static constexpr float SlowestTime = 0.01f;
static constexpr int Harm = 15, Hunger = 15, Health = 40, Food = 25;

void DeveloperKeys::OnFrame() {
    Player* player = *Player::LocalPlayer;
    if (!ClientSettings::CheatsEnabled || !player || player->BlockInputs()) return;
    if (RawInput::WentDown("t")) Time::SetScale(Time::Scale() < SlowestTime * 2 ? 1 : Time::Scale() / 10);
    if (RawInput::WentDown("u")) HudCanvases::ToggleUIDisabled(!HudCanvases::UIDisabled);
    if (!Network::IsServer()) return;
    for (const Ref<Player>& other : *PlayerManager::Players) {
        if (RawInput::WentDown("g")) {
            other->Vitals()->TakeDamage(Harm, {}, false);
            other->Vitals()->LowerFullness(Hunger);
        }
        if (RawInput::WentDown("h")) {
            other->Vitals()->Heal(Health);
            other->Vitals()->RestoreFullness(Food);
        }
    }
    if (RawInput::WentDown("m")) MoneyManager::AddMoney(MoneyManager::CheatMoney, player);
    if (RawInput::WentDown("n")) MoneyManager::RemoveMoney(MoneyManager::CheatMoney, player);
    if (RawInput::WentDown("o") && !IslandManager::IsLoading) OnlineIslandManager::TpToNextIsland(false);
}
