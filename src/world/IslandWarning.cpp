#include "world/IslandWarning.h"
#include "core/PlayerManager.h"
#include "core/VantelUtils.h"
#include "engine/physics/Collider.h"
#include "world/IslandManager.h"

FIELDS(IslandWarning)

void IslandWarning::OnTriggerEnter(Collider& other) {
    if (PlayerManager::IsLocalPlayer(other.object)) IsLeaving = false;
}

void IslandWarning::OnTriggerExit(Collider& other) {
    if (PlayerManager::Players->size() == 1 || !PlayerManager::IsLocalPlayer(other.object)) return;
    if (!VantelUtils::AllPlayersNearbyCheck(other.object.Position(), IslandManager::NearPlayerRange()))
        IsLeaving = true;
}
