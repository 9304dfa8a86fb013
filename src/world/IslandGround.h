#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Terrain;

// What one stands on and bumps into on an island: its ground, and the solid things that its recipe sets there.
class IslandGround : public Component {
    COMPONENT(IslandGround, Component)
public:
    Terrain* GetTerrain() const { return _terrain; }
    // An island isn't solid all at once, so that no frame takes long.
    static inline Static<bool> IsBuilding{false};

protected:
    void OnCreate() override { IsBuilding = true; }
    void OnStart() override { Build(); }
    void OnDisable() override { IsBuilding = false; }

private:
    Routine Build();
    Terrain* _terrain = nullptr;
};
