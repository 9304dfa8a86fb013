#include "core/PlayerCommands.h"
#include "player/Player.h"

bool PlayerCommands::MayActFor(Connection sender, const Ref<Player>& player) {
    return player && !player->IsStopping() && (sender.IsHost() || player->Owner() == sender);
}

void PlayerCommands::SpawnPlayer(Connection sender, Appearance appearance) {
    Player::Spawn(sender, appearance);
}

void PlayerCommands::TeleportPlayer(Connection sender, Ref<Player> player, Vec3 position, float yaw) {
    if (MayActFor(sender, player)) player->RPCTeleport(player->Owner(), position, yaw);
}

void PlayerCommands::UpdatePlayerPosRot(Connection sender, Ref<Player> player, Vec3 position, Vec2 rotation,
                                        bool onBoat, bool teleport) {
    if (MayActFor(sender, player)) player->ReceivePose(position, rotation, onBoat, teleport);
}

void PlayerCommands::UpdatePlayerCrouching(Connection sender, Ref<Player> player, bool isCrouching) {
    if (MayActFor(sender, player)) player->SetIsCrouching(isCrouching);
}

void PlayerCommands::SetIsAfk(Connection sender, Ref<Player> player, bool isAfk, bool fromPause) {
    if (MayActFor(sender, player)) player->SetIsAfk(isAfk, fromPause);
}

void PlayerCommands::SendFinishedTutorial(Connection sender, Ref<Player> player) {
    if (MayActFor(sender, player)) player->SetFinishedTutorial();
}
