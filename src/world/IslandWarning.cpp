#include "world/IslandWarning.h"
#include "core/PlayerManager.h"
#include "core/VantelUtils.h"
#include "engine/physics/Collider.h"
#include "world/IslandManager.h"

FIELDS(IslandWarning)

static bool IsAlone() { return PlayerManager::Players->size() == 1; }

void IslandWarning::OnCreate() {
    PlayerManager::OnPlayerAmountChange->Add(this, [] { IsLeaving = IsLeaving && !IsAlone(); });
}

void IslandWarning::OnTriggerEnter(Collider& other) {
    if (PlayerManager::IsLocalPlayer(other.object)) IsLeaving = false;
}

void IslandWarning::OnTriggerExit(Collider& other) {
    if (IsAlone() || !PlayerManager::IsLocalPlayer(other.object)) return;
    if (!VantelUtils::AllPlayersNearbyCheck(other.object.Position(), IslandManager::NearPlayerRange()))
        IsLeaving = true;
}
