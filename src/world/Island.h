#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

// The place and size of an island. Stands in the island's scene.
class Island : public Component {
    COMPONENT(Island, Component)
public:
    static inline Static<Ref<Island>> CurIsland; // set when the island has started
    static inline Static<Vec3> IslandPos;
    static inline Static<float> IslandSize{55.0f}; // metres from the middle to the shore

protected:
    void OnCreate() override;
    void OnStart() override { CurIsland = this; }

private:
    float _islandSize = 55;
};
