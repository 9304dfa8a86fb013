#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

// Stands in each island's scene.
class Island : public Component {
    COMPONENT(Island, Component)
public:
    static inline Static<Ref<Island>> CurIsland; // since it has started
    static inline Static<Vec3> IslandPos;
    static inline Static<float> IslandSize{55.0f}; // about its middle

protected:
    void OnCreate() override;
    void OnStart() override { CurIsland = this; }

private:
    float _islandSize = 55;
};
