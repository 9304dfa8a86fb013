#pragma once
#include "engine/scene/Component.h"

class Terrain;

// Ground that hides what lies behind its hills, so that this needn't be drawn. The ground itself has renderers of its own.
class Hills : public Component {
    COMPONENT(Hills, Component)
public:
    void SetTerrain(const Terrain* terrain) { _terrain = terrain; }
    // Nearly the height of the ground in the world, or far below everything where there is none.
    float Height(float x, float z) const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    const Terrain* _terrain = nullptr;
};
