#include "core/PlayerCommands.h"
#include "core/OfflineIdentity.h"
#include "core/PlayerManager.h"
#include "core/SaveManager.h"
#include "core/ServerSettings.h"
#include "engine/net/Network.h"
#include "engine/storage/Secret.h"
#include "player/OtherPlayer.h"
#include "player/Player.h"

bool PlayerCommands::IsInWorld(Vec3 place) {
    static constexpr float Size = 1e5f;
    return place.Length() < Size;
}

float PlayerCommands::DistanceOf(const Player& player, Vec3 place) {
    return std::min(Distance(player.Position(), place), Distance(player.Other()->ReportedPlace(), place));
}

bool PlayerCommands::IsWithin(const Player& player, Vec3 place, float reach) {
    return player.Owner().IsHost() || DistanceOf(player, place) < reach;
}

// A world keeps one record for each id. Guests can't use the host's id, and two players can't share one. A record with
// a secret belongs to whoever knows the secret. Records of older worlds have no secret and go to the first player who
// comes with that id.
static bool IsFree(uint64_t id, const std::string& secretHash) {
    const Player* present = PlayerManager::GetPlayer(id);
    if (id == 0 || id == OfflineIdentity::UserId() || (present && !present->IsStopping())) return false;
    const SavedPlayer* record = SaveManager::GetSavedPlayer(id);
    return !record || record->SecretHash.empty() || record->SecretHash == secretHash;
}

// Whose game or computer stopped for a while is often back before the host gives up the old connection. Ending that
// connection saves what the player had.
static void EndOldConnection(Connection sender, const std::string& secretHash) {
    for (const Ref<Player>& player : PlayerManager::List(PlayerManager::Players))
        if (player && !player->IsStopping() && player->Owner() != sender && player->HasSecret(secretHash))
            Network::Kick(player->Owner());
}

void PlayerCommands::SpawnPlayer(Connection sender, Appearance appearance, uint64_t steamID,
                                 const std::string& sealedSecret) {
    if (sender.IsHost()) return Player::Spawn(sender, appearance, OfflineIdentity::UserId(), {});
    Network::TakeSeat(sender);
    std::string secret = ServerSettings::OpenAsHost(sealedSecret), secretHash = HashOfSecret(secret);
    if (!secret.empty()) EndOldConnection(sender, secretHash);
    while (!IsFree(steamID, secretHash)) steamID++;
    Player::Spawn(sender, appearance, steamID, secretHash);
}

void PlayerCommands::TeleportPlayer(Ref<Player> player, Vec3 position, float yaw) {
    if (!player || !IsInWorld(position)) return;
    player->Other()->ExpectAt(position);
    player->RPCTeleport(player->Owner(), position, yaw);
}

void PlayerCommands::UpdatePlayerPosRot(Ref<Player> player, Vec3 position, Vec2 rotation, bool onBoat,
                                        bool teleport, uint32_t tick) {
    if (!IsInWorld(position) || !player->Other()->SetReportedPlace(position, onBoat)) return;
    auto& show = player->Other()->SetReceivedPosRot;
    if (teleport)
        show(position, rotation, onBoat, true, tick); // must arrive
    else
        show.Unreliable(position, rotation, onBoat, false, tick);
}

void PlayerCommands::UpdatePlayerCrouching(Ref<Player> player, bool isCrouching) {
    player->SetIsCrouching(isCrouching);
}

void PlayerCommands::SetIsAfk(Ref<Player> player, bool isAfk, bool fromPause) {
    player->SetIsAfk(isAfk, fromPause);
}

void PlayerCommands::SendFinishedTutorial(Ref<Player> player) { player->SetFinishedTutorial(); }
