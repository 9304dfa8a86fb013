#include "world/IslandSpawner.h"
#include "core/ClientSettings.h"
#include "core/OnlineIslandManager.h"
#include "core/PlayerManager.h"
#include "core/VantelUtils.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Time.h"
#include "player/Player.h"
#include "player/PlayerUI.h"
#include "texts/LocalizationManager.h"
#include "world/IslandManager.h"

FIELDS(IslandSpawner, _islandIndex)

static constexpr double LeastSecondsBetween = 5; // two changes of the island

static bool IsEverybodyNear(const Player& player) {
    return VantelUtils::AllPlayersNearbyCheck(player.Position(), IslandManager::NearPlayerRange());
}

// Tells the player why the island doesn't appear.
void IslandSpawner::TellPlayer(bool isOpen) const {
    if (_islandIndex == OnlineIslandManager::CurIsland()) return;
    if (!isOpen)
        PlayerUI::ShowToast(LocalizationManager::Text("UnknownIsland"));
    else if (!IsEverybodyNear(**Player::LocalPlayer))
        PlayerUI::ShowToast(LocalizationManager::Text("IslandWaits"));
}

void IslandSpawner::OnTriggerEnter(Collider& other) {
    bool isOpen = _islandIndex < OnlineIslandManager::MaxIslandUnlocked() || ClientSettings::CheatsEnabled;
    if (PlayerManager::IsLocalPlayer(other.object)) TellPlayer(isOpen);
    const Ref<OnlineIslandManager>& islands = *OnlineIslandManager::Instance;
    if (!islands || !islands->IsServer() || OnlineIslandManager::TeleportPlayers) return;
    if (!isOpen) return;
    // The developers' own island lies in the middle of the first one.
    if (OnlineIslandManager::CurIsland() == IslandManager::TotalIslands - 1) return;
    if (Time::Now() - OnlineIslandManager::TimeWhenSwappingIsland < LeastSecondsBetween) return;
    if (other.object.Tag() != "Player") return;
    Player* player = PlayerManager::GetPlayerFromBodyPart(&other.object);
    if (player && IsEverybodyNear(*player)) islands->SpawnIsland(_islandIndex);
}
