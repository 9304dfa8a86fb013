#pragma once
#include "engine/scene/Component.h"

// When a boss dies in the story, every player gets a piece of furniture.
class PlacementStoryBossRewards : public Component {
    COMPONENT(PlacementStoryBossRewards, Component)
protected:
    void OnCreate() override;

private:
    void OnBossDeath() const;

    // Part of each reward's key, so that the same boss gives a reward again the next time the game runs.
    std::string _session;
};
