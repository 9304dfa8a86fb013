#pragma once
#include "engine/scene/Component.h"

// Keys for developers. T makes time ten times slower at each press, then normal again. The others work on the host
// only: G hurts all players and makes them hungry, H heals and feeds them, M and N give and take money, O travels to
// the next island. Stands in the scene "Game".
class DeveloperKeys : public Component {
    COMPONENT(DeveloperKeys, Component)
protected:
    void OnFrame() override;
};
