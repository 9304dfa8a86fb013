#pragma once
#include "engine/scene/Component.h"

// Keys of developers. T slows down time, ten times at each press, and then makes it usual again. For who hosts: G hurts all
// players and makes them hungry, H does the opposite, M and N give and take money, O travels to the next island. Stands in
// the scene "Game".
class DeveloperKeys : public Component {
    COMPONENT(DeveloperKeys, Component)
protected:
    void OnFrame() override;
};
