#include "core/CombatCommands.h"
#include "core/PlayerCommands.h"
#include "core/RigidbodySync.h"
#include "core/ServerSettings.h"
#include "items/Item.h"
#include "items/ItemManager.h"
#include "player/Player.h"
#include "player/PlayerVitals.h"

static constexpr int MaxDamage = 99999;
static constexpr float LongestReach = 50; // of what can hurt a player, in metres

// A client may report harm to its own player, and what the things do that it simulates.
static bool MayHaveSeenHarm(Connection sender, const Player& victim) {
    if (sender.IsHost() || victim.Owner() == sender) return true;
    return std::any_of(ItemManager::Items->begin(), ItemManager::Items->end(), [&](const Item* item) {
        return item->RigidbodySync()->SyncedSimulator() == sender &&
               Distance(item->object.Position(), victim.Position()) < LongestReach;
    });
}

void CombatCommands::HitPlayer(Connection sender, Ref<Player> player, int damage, Vec3 force, Vec3,
                               DamageType, Ref<Player> playerWhoHit) {
    if (!player || player->IsStopping() || damage <= 0 || damage > MaxDamage) return;
    bool isAttack = playerWhoHit.Untyped();
    bool isAllowed =
        isAttack ? ServerSettings::UseFriendlyFire() && PlayerCommands::MayActFor(sender, playerWhoHit)
                 : MayHaveSeenHarm(sender, *player);
    if (isAllowed) player->Vitals()->TakeDamage(damage, force, isAttack);
}
