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

// Carries out explosions: on the host all that they do, on every peer what they look and sound like. Stands in the scene
// "Game".
class ExplosionManager : public NetComponent {
    COMPONENT(ExplosionManager, NetComponent)
public:
    static inline Static<Ref<ExplosionManager>> Instance;

    // Host only. The attacker is told what it has killed.
    static void ServerExplode(Item& item, const ExplosionInfo& info, Player* attacker);
    // Host only, with the centre and the attacker, if any: for victims that are neither items nor players.
    static inline Static<Event<Vec3, const ExplosionInfo&, Player*>> OnServerExplode;

    ObserverCall<Ref<Item>, Vec3> ObserverExplode{this, 0, &ExplosionManager::ReceiveExplode};
    TargetCall<std::string, int> SendExplosionKills{this, 1, &ExplosionManager::ReceiveExplosionKills};
    TargetCall<> SendSeagullDynamiteKillAchievement{this, 2, &ExplosionManager::ReceiveSeagullKill};
    static inline Static<Event<>> OnSeagullKill; // by dynamite of this peer's player

protected:
    void OnCreate() override;

private:
    struct Blast;
    void ThrowUpFish(Blast& blast) const;
    static void Reach(Blast& blast, const ::Hit& hit);
    static void HurtPlayer(Blast& blast, Player& player, Vec3 way); // from the middle to him
    static void HurtCreature(Blast& blast, Creature& creature, float distance);
    void TellKills(const Blast& blast) const;

    void ReceiveExplode(const Ref<Item>& item, Vec3 pos);
    static void PushDebris(Vec3 pos, const ExplosionInfo& info);
    void ReceiveExplosionKills(const std::string& killed, int worth);
    void ReceiveSeagullKill() { OnSeagullKill(); }

    std::vector<ItemInfoWeight> _explodableItemWeights; // that lie dead on the water after a blast in it
};
