#pragma once
#include "creatures/bosses/BossTumble.h"
#include "engine/net/NetComponent.h"
#include "guide/AchievementManager.h"

class Creature;
class Template;

// How a Boss dies: it tumbles up into the air, bursts, and throws out its trophy and some meat. Stands beside the Creature.
class BossDeath : public NetComponent {
    COMPONENT(BossDeath, NetComponent)
public:
    bool IsFinalBoss() const { return _isFinalBoss; }

protected:
    void OnCreate() override;
    void OnStep() override;
    void OnClientStop() override;

private:
    Template* _spawnOnDeath = nullptr;
    Template* _meat = nullptr;
    BossTumble _tumble;
    bool _isFinalBoss = false;
    Achievement _achievement = Achievement::None; // of all who are there

    Ref<Creature> _creature;
    float _tumbled = 0; // seconds
};
