#include "core/Client.h"
#include "appearance/LocalSkin.h"
#include "core/GameInfo.h"
#include "core/OfflineIdentity.h"
#include "core/SaveManager.h"
#include "core/Server.h"
#include "core/ServerSettings.h"
#include "engine/net/Network.h"
#include "engine/scene/Template.h"
#include "world/Island.h"
#include "world/IslandManager.h"

FIELDS(Client)

void Client::OnServerStart() {
    if (Owner().IsHost()) InitializeServer();
}

// The guest's player leaves after this, so its things can still be noted here.
void Client::OnServerStop() {
    if (Network::IsServer() && !Owner().IsHost()) SaveManager::NoteWorld();
}

void Client::InitializeServer() {
    Network::Spawn(Instantiate(GameInfo::Instance->ServerTemplate, &object), Owner());
}

void Client::OnClientStart() {
    (*Clients)[Owner().id] = this;
    if (!IsOwner()) return;
    LocalClient = this;
    SendSpawnPlayer();
}

void Client::OnClientStop() { Clients->erase(Owner().id); }

Routine Client::SendSpawnPlayer() {
    co_await Until([] { return Server::Instance && !IslandManager::IsLoading && Island::CurIsland; });
    co_await NextStep{};
    if (!Server::Instance) co_return; // the player left in this moment
    Server::Instance->SpawnPlayer(LocalSkin::Look, OfflineIdentity::UserId(),
                                  ServerSettings::SealForHost(OfflineIdentity::SecretFor(
                                      ServerSettings::WorldId(), ServerSettings::WorldKey())));
}
