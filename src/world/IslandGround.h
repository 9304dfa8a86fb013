#pragma once
#include "engine/scene/Component.h"

class Terrain;

// What one stands on and bumps into on an island: its ground, and the solid things that its recipe sets there.
class IslandGround : public Component {
    COMPONENT(IslandGround, Component)
public:
    Terrain* GetTerrain() const { return _terrain; }

protected:
    void OnCreate() override;

private:
    Terrain* _terrain = nullptr;
};
