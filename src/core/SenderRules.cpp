#include "core/SenderRules.h"
#include "boat/Boat.h"
#include "boat/BoatManager.h"
#include "core/PlayerManager.h"
#include "core/RigidbodySync.h"
#include "creatures/Creature.h"
#include "player/Player.h"

bool From::IsPlayer(Connection sender, const Ref<Player>& player) {
    return player && !player->IsStopping() && (sender.IsHost() || player->Owner() == sender);
}

bool From::IsHolder(Connection sender, const Item* item) {
    return item && !item->IsStopping() && IsPlayer(sender, item->SyncedHolder());
}

bool From::IsLastHolder(Connection sender, const Item* item) {
    return item && !item->IsStopping() && IsPlayer(sender, item->LastHolder());
}

bool From::IsSimulator(Connection sender, const Item* item) {
    return item && !item->IsStopping() && item->RigidbodySync()->SyncedSimulator() == sender;
}

bool From::IsKiller(Connection sender, const Item* item) {
    const auto* creature = item && !item->IsStopping() ? item->Get<Creature>() : nullptr;
    return creature && IsPlayer(sender, creature->Killer());
}

bool From::IsDriver(Connection sender) {
    return BoatManager::Boat && IsPlayer(sender, BoatManager::Boat->Driver());
}

bool From::HasId(Connection sender, uint64_t playerId) {
    return IsPlayer(sender, PlayerManager::GetPlayer(playerId));
}
