#pragma once
#include "core/Achievements.h"
#include "creatures/bosses/BossTumble.h"
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"

class Creature;
class Template;

// How a Boss dies: it tumbles up into the air, bursts, and throws out its trophy and some meat. Stands beside the Creature.
class BossDeath : public NetComponent {
    COMPONENT(BossDeath, NetComponent)
public:
    bool IsFinalBoss() const { return _isFinalBoss; }

    // On every peer, with what all players who are there have achieved.
    static inline Static<Event<Achievement>> OnDeath;

protected:
    void OnCreate() override;
    void OnStep() override;
    void OnClientStop() override;

private:
    Template* _spawnOnDeath = nullptr;
    Template* _meat = nullptr;
    BossTumble _tumble;
    bool _isFinalBoss = false;
    Achievement _achievement = Achievement::None;

    Ref<Creature> _creature;
    float _tumbled = 0; // seconds
};
