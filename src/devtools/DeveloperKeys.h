#pragma once
#include "engine/scene/Component.h"

// Keys of developers who host: M and N give and take money, O travels to the next island. Stands in the scene "Game".
class DeveloperKeys : public Component {
    COMPONENT(DeveloperKeys, Component)
protected:
    void OnFrame() override;
};
