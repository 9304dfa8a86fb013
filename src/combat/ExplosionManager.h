#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"
#include "items/ItemInfoWeight.h"

class Creature;
class Item;
class Player;
struct ExplosionInfo;
struct Hit;

// Carries out explosions: the harm on the host, the looks and sounds on every peer. Stands in the scene "Game".
class ExplosionManager : public NetComponent {
    COMPONENT(ExplosionManager, NetComponent)
public:
    static inline Static<Ref<ExplosionManager>> Instance;

    // Host only. The attacker, if any, is told what the explosion has killed.
    static void ServerExplode(Item& item, const ExplosionInfo& info, Player* attacker);
    // Host only. Raised with the centre and the attacker, if any, for victims that are neither items nor players.
    static inline Static<Event<Vec3, const ExplosionInfo&, Player*>> OnServerExplode;

    ObserverCall<Ref<Item>, Vec3> ObserverExplode{this, 0, &ExplosionManager::ReceiveExplode};
    TargetCall<std::string, int> SendExplosionKills{this, 1, &ExplosionManager::ReceiveExplosionKills};
    TargetCall<> SendSeagullDynamiteKillAchievement{this, 2, &ExplosionManager::ReceiveSeagullKill};
    static inline Static<Event<>> OnSeagullKill; // killed by this player's dynamite

protected:
    void OnCreate() override;

private:
    struct Blast;
    void ThrowUpFish(Blast& blast) const;
    static void Reach(Blast& blast, const ::Hit& hit);
    // `way` leads from the centre to the player
    static void HurtPlayer(Blast& blast, Player& player, Vec3 way);
    static void HurtCreature(Blast& blast, Creature& creature, float distance);
    void TellKills(const Blast& blast) const;

    void ReceiveExplode(const Ref<Item>& item, Vec3 pos);
    static void PushDebris(Vec3 pos, const ExplosionInfo& info);
    void ReceiveExplosionKills(const std::string& killed, int worth);
    void ReceiveSeagullKill() { OnSeagullKill(); }

    std::vector<ItemInfoWeight> _explodableItemWeights; // what a blast in the sea throws up dead
};
