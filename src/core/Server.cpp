#include "core/Server.h"
#include "combat/Explosive.h"
#include "combat/Melee.h"
#include "combat/Weapon.h"
#include "creatures/Creature.h"
#include "fishing/FishingRod.h"
#include "items/Radio.h"
#include "player/DeadPlayer.h"
#include "player/Player.h"

FIELDS(Server, _dynamicObjectsHolder)

Server::Server() = default;

void Server::OnCreate() { Instance = this; }

void Server::OnClientStart() { OnServerStarted(); }

void Server::OnClientStop() {
    Instance = nullptr;
    OnServerStopped();
}
