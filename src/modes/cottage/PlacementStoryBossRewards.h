#pragma once
#include "engine/scene/Component.h"

// Each boss that falls on the islands leaves a piece of furniture to every player.
class PlacementStoryBossRewards : public Component {
    COMPONENT(PlacementStoryBossRewards, Component)
protected:
    void OnCreate() override;

private:
    void OnBossDeath() const;

    std::string _session; // tells the bosses of this run from those of others
};
