#include "core/PlayerManager.h"
#include "GameFramework/Chance.h"
#include "core/GameInfo.h"
#include "engine/physics/Physics.h"
#include "player/Player.h"
#include <algorithm>
#include <limits>

static void Remove(PlayerManager::List& list, const Player* player) {
    std::erase_if(list, [player](const Ref<Player>& entry) { return !entry || entry == player; });
}

static bool Has(const PlayerManager::List& list, const Player* player) {
    return std::find(list.begin(), list.end(), player) != list.end();
}

void PlayerManager::AddPlayer(Player* player) {
    if (Has(Players, player)) return;
    Players->push_back(player);
    if (!player->IsOwner()) OtherPlayers->push_back(player);
    if (!Has(AlivePlayers, player)) AlivePlayers->push_back(player);
    OnPlayerAmountChange();
}

void PlayerManager::RemovePlayer(Player* player) {
    for (List* list : {&*Players, &*AlivePlayers, &*OtherPlayers}) Remove(*list, player);
    OnPlayerAmountChange();
}

Player* PlayerManager::GetPlayer(uint64_t steamID) {
    for (const Ref<Player>& player : *Players)
        if (player && player->SteamID() == steamID) return player;
    return nullptr;
}

void PlayerManager::OnPlayerDied(Player* player) {
    Remove(AlivePlayers, player);
    OnPlayerAmountChange();
}

void PlayerManager::OnPlayerResurrected(Player* player) {
    if (!Has(AlivePlayers, player)) AlivePlayers->push_back(player);
    OnPlayerAmountChange();
}

Player* PlayerManager::GetPlayerFromBodyPart(const Object* part) {
    for (const Ref<Player>& player : *Players)
        if (player && part && player->IsBody(*part)) return player;
    return nullptr;
}

bool PlayerManager::IsLocalPlayer(const Object& part) {
    Player* player = part.Tag() == "Player" ? GetPlayerFromBodyPart(&part) : nullptr;
    return player && player == Player::LocalPlayer;
}

Player* PlayerManager::GetRandomAlivePlayer() {
    if (AlivePlayers->empty()) return nullptr;
    return (*AlivePlayers)[Chance->Int(0, static_cast<int>(AlivePlayers->size()))];
}

Player* PlayerManager::GetNearestAlivePlayer(Vec3 position) {
    Player* nearest = nullptr;
    float least = std::numeric_limits<float>::max();
    for (const Ref<Player>& player : *AlivePlayers) {
        float distance = (player->Position() - position).SqrLength();
        if (distance >= least) continue;
        nearest = player;
        least = distance;
    }
    return nearest;
}

Player* PlayerManager::GetVisiblePlayer(Vec3 from) {
    Player* visible = nullptr;
    for (const Ref<Player>& player : *AlivePlayers)
        if (!Physics::Linecast(from, player->Position(), GameInfo::Instance->LevelLayer)) visible = player;
    return visible;
}
