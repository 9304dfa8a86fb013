#include "player/Player.h"
#include "core/Client.h"
#include "core/GameInfo.h"
#include "core/PlayerManager.h"
#include "core/SaveManager.h"
#include "engine/net/Network.h"
#include "engine/scene/Template.h"
#include "world/SpawnManager.h"

FIELDS(Player)

void Player::Spawn(Connection owner, const Appearance& appearance, uint64_t steamID) {
    for (const Ref<Player>& player : *PlayerManager::Players)
        if (player && player->Owner() == owner) return; // one for each connection
    auto client = Client::Clients->find(owner.id);
    Object* parent = client == Client::Clients->end() ? nullptr : &client->second->object;
    Object* object = Instantiate(GameInfo::Instance->PlayerTemplate, SpawnManager::PlayerSpawnPos,
                                 Quat::Euler(0, SpawnManager::PlayerSpawnRot, 0), parent);
    object->Get<Player>()->_steamID = steamID;
    object->Get<Player>()->_isBean = appearance.isBean;
    Network::Spawn(object, owner);
}

void Player::OnServerStart() {
    _serverHasFinishedTutorial = SaveManager::PlayerHasFinishedTutorial(_steamID);
    SaveSource::OnWriteWorld->Add(this, &Player::WriteWorld);
}

void Player::WriteWorld(ServerSaveObject& world) {
    world.PlayerRecord(_steamID).HasFinishedTutorial = _serverHasFinishedTutorial;
}

void Player::OnClientStart() {
    PlayerManager::AddPlayer(this);
    if (IsOwner()) LocalPlayer = this;
}

void Player::OnClientStop() { PlayerManager::RemovePlayer(this); }

void Player::ReceivePose(Vec3 position, Vec2, bool, bool) { object.SetPosition(position); }

void Player::LocalTeleport(Vec3 position, float yaw) { object.SetPose(position, Quat::Euler(0, yaw, 0)); }

void Player::SetIsAfk(bool isAfk, bool fromPause) {
    if (fromPause && !_afkFromPause) return;
    _afkFromPause = fromPause;
    _isAfk = isAfk;
}
