#pragma once
#include "engine/scene/Component.h"

class PlacementSystem;

// For trying furniture: the key V puts a box with a random piece where the player looks.
class PlacementBoxTestSpawner : public Component {
    COMPONENT(PlacementBoxTestSpawner, Component)
public:
    bool TrySpawnRandomBox();

protected:
    void OnFrame() override;

private:
    Ref<Object> _aimCamera;
    Ref<PlacementSystem> _placementSystem;
    float _maxAimDistance = 30, _surfaceOffset = 0.03f;
};
