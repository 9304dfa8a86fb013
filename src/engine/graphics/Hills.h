#pragma once
#include "engine/scene/Component.h"

class Terrain;

// Ground whose hills hide what lies behind them, so that less has to be drawn. Other renderers draw the ground itself.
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
