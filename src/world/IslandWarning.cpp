#include "world/IslandWarning.h"
#include "core/PlayerManager.h"
#include "core/VantelUtils.h"
#include "engine/physics/Collider.h"
#include "hud/PlayerUI.h"
#include "player/Player.h"
#include "world/IslandManager.h"

FIELDS(IslandWarning)

static bool IsLocalPlayer(const Collider& other) {
    if (other.object.Tag() != "Player") return false;
    Player* player = PlayerManager::GetPlayerFromBodyPart(&other.object);
    return player && player == Player::LocalPlayer;
}

void IslandWarning::OnTriggerEnter(Collider& other) {
    if (IsLocalPlayer(other)) PlayerUI::ToggleIslandWarning(false);
}

void IslandWarning::OnTriggerExit(Collider& other) {
    if (PlayerManager::Players->size() == 1 || !IsLocalPlayer(other)) return;
    if (!VantelUtils::AllPlayersNearbyCheck(other.object.Position(), IslandManager::NearPlayerRange()))
        PlayerUI::ToggleIslandWarning(true);
}
