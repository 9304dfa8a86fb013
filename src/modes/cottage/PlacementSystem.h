#pragma once
#include "engine/math/Bounds.h"
#include "engine/math/Quat.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

class Camera;
class Collider;
class Material;
class PlacedProp;
class PlacementBox;
class Renderer;
struct Hit;
struct PlacementDefinition;

// Puts furniture into the cottage. While a piece is being placed, a ghost shows it where the player looks: green where it
// may stand, red where it may not. Only the player moves and turns the piece.
class PlacementSystem : public Component {
    COMPONENT(PlacementSystem, Component)
public:
    static constexpr int LateOrder = 10; // after the view has moved

    // ---- Beginning; false while another piece is on its way, or when there is none left in the warehouse
    bool BeginNewPlacement(const PlacementDefinition& furniture, Vec3 position);
    bool BeginWarehousePlacement(const PlacementDefinition& furniture);
    bool BeginExistingPlacement(PlacedProp& prop);

    // ---- The piece on its way
    bool IsPlacing() const { return _preview.Untyped(); }
    const PlacementDefinition& Furniture() const;
    bool PreviewIsValid() const { return IsPlacing() && _invalidReason.empty(); }
    // Key of a text; empty where the piece may stand.
    std::string_view InvalidReason() const { return _invalidReason; }
    float PlacementDistance() const { return _distance; } // metres; the floor in view may end it early
    bool SnapToGrid() const { return _snapToGrid; }

    void AdjustDistance(float by);
    void ToggleGrid() { _snapToGrid = !_snapToGrid; }
    void Rotate(int steps);  // clockwise, seen from above
    void ConfirmPlacement(); // does nothing if the piece can't stand there
    void CancelPlacement();

    // ---- Others
    void ReturnToWarehouse(PlacedProp& prop);
    // None if the player has no more pieces of that kind, apart from those in the cottage and in other boxes.
    PlacementBox* SpawnBox(const PlacementDefinition& furniture, Vec3 position, Quat rotation);

protected:
    void OnStart() override;
    void OnLateFrame() override;
    void OnDisable() override { CancelPlacement(); }

private:
    void RestorePlacedFurniture();
    void LetGuestIn();
    bool HasRoomForGuest(Vec3 place) const;
    void BeginPlacement(PlacedProp* preview);
    void UpdatePreviewTransform();
    std::string_view CheckPlacement() const;
    std::string_view FindObstacle(const Collider& other) const;
    bool HasLevelCorners(Vec3 bottom, Vec3 half) const;
    Hit RaySurface(Vec3 from, Vec3 direction, float length) const;
    Object& Guest() const;
    static bool IsSupportedSurface(const Hit& hit);
    void FinishPlacement();

    Ref<Camera> _placementCamera;
    float _placementDistance = 3; // the wanted one
    float _rotationStep = 45;
    LayerMask _groundMask = LayerMask::All, _obstacleMask = LayerMask::All;
    Material* _ghost = nullptr;
    Color _validTint{0.35f, 1, 0.45f, 0.58f}, _invalidTint{1, 0.25f, 0.18f, 0.58f};

    // _moved: a piece that already stood in the cottage, hidden while its copy _preview is placed.
    Ref<PlacedProp> _preview, _moved;
    Vec3 _movedFrom; // where the player stood then
    bool _isRug = false;
    float _distance = 3;
    std::vector<Ref<Renderer>> _renderers; // of _preview
    Bounds _localBounds;
    Ref<Collider> _support;  // the level floor below the piece, if there is any
    bool _isOutside = false; // the piece is above the beach
    std::string_view _invalidReason;
    bool _snapToGrid = false;
};
