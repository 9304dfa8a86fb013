#pragma once
#include "engine/math/Bounds.h"
#include "engine/math/Quat.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

class Camera;
class Material;
class PlacedProp;
class PlacementBox;
class Renderer;
struct Hit;
struct PlacementDefinition;

// Puts furniture into the cottage. A piece on its way is seen as a ghost where it would stand, before whoever looks:
// green where it may, red where it may not. It leans on walls, and makes way for what already stands there.
class PlacementSystem : public Component {
    COMPONENT(PlacementSystem, Component)
public:
    static constexpr int LateOrder = 10; // when the player stands where he looks from

    // ---- Beginning; false while another piece is on its way, or when there is none left in the warehouse
    bool BeginNewPlacement(const PlacementDefinition& furniture, Vec3 position);
    bool BeginWarehousePlacement(const PlacementDefinition& furniture);
    bool BeginExistingPlacement(PlacedProp& prop);

    // ---- The piece on its way
    bool IsPlacing() const { return _preview.Untyped(); }
    const PlacementDefinition& Furniture() const;
    bool PreviewIsValid() const { return IsPlacing() && _invalidReason.empty(); }
    std::string_view InvalidReason() const {
        return _invalidReason;
    } // the key of a text; none where it may stand
    float PlacementDistance() const { return _placementDistance; }
    bool SnapToGrid() const { return _snapToGrid; }

    void AdjustDistance(float by);
    void ToggleGrid() { _snapToGrid = !_snapToGrid; }
    void Rotate(int steps);  // clockwise, seen from above
    void ConfirmPlacement(); // only where it may stand
    void CancelPlacement();

    // ---- Others
    void ReturnToWarehouse(PlacedProp& prop);
    // None when all boxes of that kind, and all that stand, are what the player has.
    PlacementBox* SpawnBox(const PlacementDefinition& furniture, Vec3 position, Quat rotation);

protected:
    void OnStart() override { RestorePlacedFurniture(); }
    void OnLateFrame() override;
    void OnDisable() override { CancelPlacement(); }

private:
    void RestorePlacedFurniture();
    void BeginPlacement(PlacedProp* preview);
    void UpdatePreviewTransform();
    Hit FindWall(Vec3 from, Vec3 direction, float distance) const;
    Hit FindWallBetween(Vec3 from, Vec3 to) const;
    Hit FindWallAround(Vec3 place) const;
    void LeanOn(const Hit& wall, Vec3& place);
    bool FindRoom(Vec3& place) const;
    bool FindRoom(Vec3& place, Vec2 reach) const;
    void CloseGap(Vec3& place, Vec3 wanted, Vec3 way) const;
    std::string_view CheckPlacement(Vec3& place, float tolerance) const;
    Hit RaySurface(Vec3 from, Vec3 direction, float length) const;
    bool IsRug() const;
    void FinishPlacement();

    Ref<Camera> _placementCamera;
    float _placementDistance = 3;
    float _rotationStep = 45;
    LayerMask _groundMask = LayerMask::All, _obstacleMask = LayerMask::All;
    Material* _ghost = nullptr;
    Color _validTint{0.35f, 1, 0.45f, 0.58f}, _invalidTint{1, 0.25f, 0.18f, 0.58f};

    Ref<PlacedProp> _preview, _moved;      // the second is the piece that is moved, hidden meanwhile
    std::vector<Ref<Renderer>> _renderers; // of the preview
    Bounds _localBounds;
    Vec3 _wall; // the way out of the one that it leans on, or did last
    std::string_view _invalidReason;
    bool _snapToGrid = false;
};
