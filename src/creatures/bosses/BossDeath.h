#pragma once
#include "core/Achievements.h"
#include "creatures/bosses/BossTumble.h"
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"

class Creature;
class Template;

// The death of a Boss: it whirls up into the air, explodes, and throws out its trophy and some meat. Stands beside the
// Creature.
class BossDeath : public NetComponent {
    COMPONENT(BossDeath, NetComponent)
public:
    bool IsFinalBoss() const { return _isFinalBoss; }

    // Raised on every peer, with the achievement that all players in the session get.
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
