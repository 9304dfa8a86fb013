#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Terrain;

// The solid parts of an island: the ground, and the solid things on it.
class IslandGround : public Component {
    COMPONENT(IslandGround, Component)
public:
    Terrain* GetTerrain() const { return _terrain; }
    // The island's colliders are prepared by another thread, so that no frame takes long.
    static inline Static<bool> IsBuilding{false};

protected:
    void OnCreate() override { IsBuilding = true; }
    void OnStart() override { Build(); }
    void OnDisable() override { IsBuilding = false; }

private:
    Routine Build();
    Terrain* _terrain = nullptr;
    std::vector<std::shared_ptr<const void>> _prepared; // for the colliders
};
