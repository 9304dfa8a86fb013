#pragma once
#include "engine/graphics/Environment.h"
#include "engine/scene/Component.h"
#include "world/SeaWaves.h"

class Material;

// The sea around the cottage: it moves, and whoever dips below it sees fog in place of its surface.
class PlacementOceanAnimator : public Component {
    COMPONENT(PlacementOceanAnimator, Component)
public:
    static constexpr int LateOrder = 200; // when the camera stands where it will look from

    float SurfaceHeightAt(Vec3 position) const;
    bool IsUnderwater() const { return _isUnderwater; }

protected:
    void OnCreate() override;
    void OnLateFrame() override;
    void OnDisable() override { SetUnderwater(false); }

private:
    void SetUnderwater(bool isUnderwater);

    Ref<Object> _surface, _camera;
    Surroundings _underwater;

    Material* _material = nullptr; // a copy: the menu's own sea has another clock
    SeaWaves _waves;
    Surroundings _aboveWater;
    bool _isUnderwater = false;
};
