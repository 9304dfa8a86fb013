#include "core/PlayerCommands.h"
#include "core/OfflineIdentity.h"
#include "core/PlayerManager.h"
#include "player/OtherPlayer.h"
#include "player/Player.h"

bool PlayerCommands::IsInWorld(Vec3 place) {
    static constexpr float Size = 1e5f;
    return place.Length() < Size;
}

// A world keeps a record for each id. The host's own is the host's alone, whatever a guest says about itself, and no two
// players share one.
static uint64_t UniqueId(uint64_t id) {
    auto isTaken = [](uint64_t wanted) {
        return wanted == 0 || wanted == OfflineIdentity::UserId() || PlayerManager::GetPlayer(wanted);
    };
    while (isTaken(id)) id++;
    return id;
}

void PlayerCommands::SpawnPlayer(Connection sender, Appearance appearance, uint64_t steamID) {
    Player::Spawn(sender, appearance, sender.IsHost() ? OfflineIdentity::UserId() : UniqueId(steamID));
}

void PlayerCommands::TeleportPlayer(Ref<Player> player, Vec3 position, float yaw) {
    if (IsInWorld(position)) player->RPCTeleport(player->Owner(), position, yaw);
}

void PlayerCommands::UpdatePlayerPosRot(Ref<Player> player, Vec3 position, Vec2 rotation, bool onBoat,
                                        bool teleport) {
    if (!IsInWorld(position)) return;
    auto& show = player->Other()->SetReceivedPosRot;
    if (teleport)
        show(position, rotation, onBoat, true); // must arrive
    else
        show.Unreliable(position, rotation, onBoat, false);
}

void PlayerCommands::UpdatePlayerCrouching(Ref<Player> player, bool isCrouching) {
    player->SetIsCrouching(isCrouching);
}

void PlayerCommands::SetIsAfk(Ref<Player> player, bool isAfk, bool fromPause) {
    player->SetIsAfk(isAfk, fromPause);
}

void PlayerCommands::SendFinishedTutorial(Ref<Player> player) { player->SetFinishedTutorial(); }
