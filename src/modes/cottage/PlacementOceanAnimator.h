#pragma once
#include "engine/graphics/Environment.h"
#include "engine/scene/Component.h"
#include "world/SeaWaves.h"

class Material;

// Moves the sea around the cottage. While the camera is below the surface, it sees fog instead.
class PlacementOceanAnimator : public Component {
    COMPONENT(PlacementOceanAnimator, Component)
public:
    static constexpr int LateOrder = 200; // after the camera has moved

    float SurfaceHeightAt(Vec3 position) const;
    bool IsUnderwater() const { return _isUnderwater; } // not used yet

protected:
    void OnCreate() override;
    void OnLateFrame() override;
    void OnDisable() override { SetUnderwater(false); }

private:
    void SetUnderwater(bool isUnderwater);

    Ref<Object> _surface, _camera;
    Surroundings _underwater;

    Material* _material = nullptr; // a copy, because the menu's sea uses the original with another time
    SeaWaves _waves;
    Surroundings _aboveWater;
    bool _isUnderwater = false;
};
