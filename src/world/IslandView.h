#pragma once
#include "engine/scene/Component.h"

class IslandSpawner;
class Terrain;

// What is seen of an island, from its beach and from the others. It stands in the scene "Game" for that, while what can
// be touched comes with the island's own scene. Islands that can't be reached yet lie beyond the horizon.
class IslandView : public Component {
    COMPONENT(IslandView, Component)
protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    Terrain* _terrain = nullptr;
    Ref<Object> _shown; // what moves may be in it already
    Ref<IslandSpawner> _waters;
};
