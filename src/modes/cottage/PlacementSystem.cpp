#include "modes/cottage/PlacementSystem.h"
#include "audio/AudioManager.h"
#include "engine/core/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "engine/input/RawInput.h"
#include "engine/math/Math.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Methods.h"
#include "engine/scene/Template.h"
#include "modes/cottage/PlacedProp.h"
#include "modes/cottage/PlacementBox.h"
#include "modes/cottage/PlacementCatalog.h"
#include "modes/cottage/PlacementFurnitureStorage.h"

FIELDS(PlacementSystem, _placementCamera, _placementDistance, _rotationStep, _groundMask, _obstacleMask,
       _ghost, _validTint, _invalidTint)
METHODS(PlacementSystem, AdjustDistance, ToggleGrid, Rotate, ConfirmPlacement, CancelPlacement)

static constexpr float Nearest = 1.5f, Farthest = 8, MetresPerNotch = 0.5f;
static constexpr float FirstTurnStep = 45; // degrees
static constexpr float GridSize = 0.25f;
static constexpr float FloorReach = 20, FloorBelowEyes = 1.5f; // where there is none
static constexpr float LeastUpright = 0.7f;                    // of a floor's normal
static constexpr float LowestFloor = -0.35f;
static constexpr float SoundVolume = 0.9f;
static constexpr float Tolerance = 0.025f;                 // by which it may reach into a wall
static constexpr float CornerReach = 0.35f;                // above and below it
static constexpr float Sag = 0.25f;                        // how far a corner may hang in the air
static constexpr float WallHeight = 0.13f;                 // where a railing has a bar, too
static constexpr float MostSlanted = 0.3f;                 // of a wall's normal
static constexpr float WallPull = 0.5f;                    // a gap that closes by itself
static constexpr float RoomStep = 0.15f, RoomReach = 1.5f; // of the search for a free place

// ---- Beginning

void PlacementSystem::BeginPlacement(PlacedProp* preview) {
    _preview = preview;
    _wall = {};
    _invalidReason = "NeedsLevelFloor"; // until its place is known
    for (Collider* collider : preview->object.AllInChildren<Collider>()) collider->SetEnabled(false);
    // Where it has no pose of its own, its place in the world is the one in its own space.
    Vec3 position = preview->object.Position();
    Quat rotation = preview->object.Rotation();
    preview->object.SetPose({}, {});
    _localBounds = {};
    _renderers.clear();
    for (Renderer* renderer : preview->object.AllInChildren<Renderer>()) {
        _localBounds.Add(renderer->WorldBounds());
        renderer->SetMaterial(_ghost);
        renderer->SetCastsShadow(false);
        _renderers.push_back(renderer);
    }
    preview->object.SetPose(position, rotation);
}

bool PlacementSystem::BeginNewPlacement(const PlacementDefinition& furniture, Vec3 position) {
    if (IsPlacing()) return false;
    float yaw = RoundHalfEven(_placementCamera->object.Euler().y / FirstTurnStep) * FirstTurnStep;
    Quat facing = Quat::AngleAxis(yaw + 180, Vec3::Up); // whoever places it
    BeginPlacement(PlacedProp::Create(furniture, {}, position, facing, &object));
    return true;
}

bool PlacementSystem::BeginWarehousePlacement(const PlacementDefinition& furniture) {
    if (PlacementFurnitureStorage::GetAvailableCount(furniture.Id) <= 0) return false;
    const Object& eyes = _placementCamera->object;
    return BeginNewPlacement(furniture, eyes.Position() + eyes.Forward() * _placementDistance);
}

bool PlacementSystem::BeginExistingPlacement(PlacedProp& prop) {
    if (IsPlacing()) return false;
    _moved = &prop;
    prop.object.SetActive(false);
    Vec3 place = prop.object.Position();
    BeginPlacement(PlacedProp::Create(prop.Furniture(), prop.PersistentInstanceId(), place,
                                      prop.object.Rotation(), &object));
    if (Hit wall = FindWallAround(place)) _wall = wall.normal; // it stands there as the player likes it
    return true;
}

// ---- On its way

const PlacementDefinition& PlacementSystem::Furniture() const { return _preview->Furniture(); }

void PlacementSystem::AdjustDistance(float by) {
    _placementDistance = std::clamp(_placementDistance + by, Nearest, Farthest);
}

void PlacementSystem::Rotate(int steps) {
    if (!_preview) return;
    Quat turn = Quat::AngleAxis(static_cast<float>(steps) * _rotationStep, Vec3::Up);
    _preview->object.SetRotation(turn * _preview->object.Rotation());
}

void PlacementSystem::OnLateFrame() {
    static const ShaderProperty baseColor("_BaseColor");
    if (!_preview) return;
    if (float notches = RawInput::Wheel().y; notches != 0) AdjustDistance(notches * MetresPerNotch);
    UpdatePreviewTransform();
    for (Renderer* renderer : _renderers)
        renderer->Values().Set(baseColor, PreviewIsValid() ? _validTint : _invalidTint);
}

// Of the house, not of what stands in it.
Hit PlacementSystem::RaySurface(Vec3 from, Vec3 direction, float length) const {
    std::array<Hit, 16> buffer;
    for (const Hit& hit : Physics::RaycastAll(buffer, from, direction, length, _groundMask, Triggers::Ignore))
        if (!hit.collider->object.GetInParents<PlacementHighlight>()) return hit;
    return {};
}

static bool IsLevelFloor(const Hit& hit) {
    return hit && hit.normal.y >= LeastUpright && hit.point.y >= LowestFloor;
}

static Vec3 ToLevel(Vec3 way) { return {way.x, 0, way.z}; }

void PlacementSystem::UpdatePreviewTransform() {
    const Object& eyes = _placementCamera->object;
    Vec3 from = eyes.Position(), ahead = eyes.Forward();
    Vec3 level = ToLevel(ahead);
    if (level.SqrLength() < 0.01f) level = ToLevel(eyes.Up()); // straight up or down
    Hit aimed = RaySurface(from, ahead, _placementDistance);
    Vec3 place = aimed ? aimed.point : from + level.Normalized() * _placementDistance;
    Hit wall = FindWallBetween(from, place); // it may be seen through a window
    if (!wall) wall = FindWallAround(place);
    if (_snapToGrid) {
        place.x = RoundHalfEven(place.x / GridSize) * GridSize;
        place.z = RoundHalfEven(place.z / GridSize) * GridSize;
    }
    if (wall && !IsRug()) LeanOn(wall, place);

    _invalidReason = CheckPlacement(place, Tolerance);
    if (!_invalidReason.empty() && FindRoom(place)) _invalidReason = "";
    _preview->object.SetPosition(place);
}

Hit PlacementSystem::FindWall(Vec3 from, Vec3 direction, float distance) const {
    from.y = WallHeight;
    Hit hit = RaySurface(from, direction, distance);
    return std::abs(hit.normal.y) < MostSlanted ? hit : Hit();
}

Hit PlacementSystem::FindWallBetween(Vec3 from, Vec3 to) const {
    Vec3 way = ToLevel(to - from);
    return FindWall(from, way.Normalized(), way.Length());
}

Hit PlacementSystem::FindWallAround(Vec3 place) const {
    Hit nearest;
    float reach = ToLevel(_localBounds.Extents()).Length() + WallPull;
    for (float yaw = 0; yaw < 360; yaw += 45) {
        Vec3 way = Quat::AngleAxis(yaw, Vec3::Up) * Vec3::Forward;
        Hit wall = FindWall(place, way, reach);
        bool isOpposite = Dot(wall.normal, way) < -0.9f; // not the side of a door frame
        if (isOpposite && (!nearest || wall.distance < nearest.distance)) nearest = wall;
    }
    return nearest;
}

// A piece that comes to another wall turns its back to it. From then on it is the player who turns it.
void PlacementSystem::LeanOn(const Hit& wall, Vec3& place) {
    bool isOther = Dot(wall.normal, _wall) < 0.9f;
    Quat rotation = isOther ? Quat::Look(ToLevel(wall.normal)) : _preview->object.Rotation();
    Vec3 out = rotation.Inverse() * wall.normal, half = _localBounds.Extents();
    float depth = std::abs(out.x) * half.x + std::abs(out.z) * half.z - Dot(out, _localBounds.Center());
    float gap = Dot(place - wall.point, wall.normal) - depth;
    if (gap > WallPull) return;
    place -= ToLevel(wall.normal) * gap;
    _preview->object.SetRotation(rotation);
    _wall = wall.normal;
}

// Where it may stand, if there is such a place nearby: beside what is in its way, rather than before or behind it.
bool PlacementSystem::FindRoom(Vec3& place) const {
    return FindRoom(place, {RoomReach, RoomReach / 4}) || FindRoom(place, {RoomReach / 2, RoomReach / 2});
}

bool PlacementSystem::FindRoom(Vec3& place, Vec2 reach) const {
    const Quat rotation = _preview->object.Rotation();
    const Vec3 right = rotation * Vec3::Right, forward = rotation * Vec3::Forward;
    for (float away = RoomStep; away <= reach.x; away += RoomStep) {
        for (float angle = 0; angle < 360; angle += 30) {
            Vec2 way = Vec2{std::sin(angle * DegToRad), std::cos(angle * DegToRad) * reach.y / reach.x};
            Vec3 found = place + (right * way.x + forward * way.y) * away;
            if (FindWallBetween(place, found) || !CheckPlacement(found, 0).empty()) continue;
            CloseGap(found, place, right);
            CloseGap(found, place, forward);
            place = found;
            return true;
        }
    }
    return false;
}

// Moves it along that way towards where it is wanted, until it touches something.
void PlacementSystem::CloseGap(Vec3& place, Vec3 wanted, Vec3 way) const {
    for (float step = Dot(wanted - place, way) / 2; std::abs(step) > 0.004f; step /= 2) {
        Vec3 nearer = place + way * step;
        if (CheckPlacement(nearer, 0).empty()) place = nearer;
    }
}

bool PlacementSystem::IsRug() const { return _preview->Get<Collider>()->IsTrigger(); }

// Puts the place on the floor. Gives the key of what is wrong with it, if anything is.
std::string_view PlacementSystem::CheckPlacement(Vec3& place, float tolerance) const {
    float eyes = _placementCamera->object.Position().y;
    Hit floor = RaySurface({place.x, eyes + 0.5f, place.z}, -Vec3::Up, FloorReach);
    place.y = (floor ? floor.point.y : eyes - FloorBelowEyes) - _localBounds.min.y;
    if (!IsLevelFloor(floor)) return "NeedsLevelFloor";
    Quat rotation = _preview->object.Rotation();
    Vec3 center = place + rotation * _localBounds.Center(), half = _localBounds.Extents();
    Vec3 solid{std::max(half.x - tolerance, 0.01f), std::max(half.y - tolerance, 0.01f),
               std::max(half.z - tolerance, 0.01f)};
    bool isRug = IsRug(); // goes below what stands there
    std::array<Hit, 64> buffer;
    auto found = Physics::OverlapBox(buffer, center, solid * 2, rotation, _obstacleMask, Triggers::Ignore);
    if (found.size() == buffer.size()) return "TooCrowded";
    for (const Hit& hit : found)
        if (hit.collider != floor.collider && !(isRug && hit.collider->object.GetInParents<PlacedProp>()))
            return "OverlapsThing";
    for (Vec2 side : {Vec2{-1, -1}, Vec2{-1, 1}, Vec2{1, -1}, Vec2{1, 1}}) {
        Vec3 corner = center + rotation * Vec3{solid.x * side.x, -half.y, solid.z * side.y};
        Hit below = RaySurface(corner + Vec3::Up * CornerReach, -Vec3::Up, CornerReach * 2);
        if (!IsLevelFloor(below) || std::abs(below.point.y - corner.y) > Sag) return "EdgeHangsOver";
    }
    return "";
}

// ---- Ending

void PlacementSystem::ConfirmPlacement() {
    if (!PreviewIsValid()) return;
    const Object& place = _preview->object;
    if (_moved) {
        _moved->object.SetPose(place.Position(), place.Rotation());
        PlacementFurnitureStorage::UpdatePlaced(_moved->PersistentInstanceId(), _moved->object);
    } else if (PlacementFurnitureStorage::RegisterPlaced(_preview->PersistentInstanceId(), Furniture().Id,
                                                         place)) {
        PlacedProp::Create(Furniture(), _preview->PersistentInstanceId(), place.Position(), place.Rotation(),
                           &object);
    }
    AudioManager::PlayRandomGlobalClip("Wood_", 1, 3, true, SoundVolume);
    FinishPlacement();
}

void PlacementSystem::CancelPlacement() {
    if (_preview) FinishPlacement();
}

void PlacementSystem::FinishPlacement() {
    _preview->object.SetActive(false);
    Destroy(&_preview->object);
    _preview = nullptr;
    if (_moved) _moved->object.SetActive(true);
    _moved = nullptr;
}

// ---- Others

void PlacementSystem::ReturnToWarehouse(PlacedProp& prop) {
    if (!PlacementFurnitureStorage::RemovePlaced(prop.PersistentInstanceId())) return;
    AudioManager::PlayGlobalClip("Poof", true, SoundVolume);
    prop.object.SetActive(false);
    Destroy(&prop.object);
}

PlacementBox* PlacementSystem::SpawnBox(const PlacementDefinition& furniture, Vec3 position, Quat rotation) {
    int left = PlacementFurnitureStorage::GetAvailableCount(furniture.Id);
    for (PlacementBox* box : object.AllInChildren<PlacementBox>(false)) left -= box->Content == &furniture;
    if (left <= 0) {
        LogWarning("PlacementSystem: no available '{}' furniture remains in the warehouse.", furniture.Id);
        return nullptr;
    }
    auto* box =
        Instantiate(PlacementCatalog::Get().BoxTemplate(), position, rotation, &object)->Get<PlacementBox>();
    box->Content = &furniture;
    return box;
}

void PlacementSystem::RestorePlacedFurniture() {
    for (const PlacedFurnitureRecord& placed : PlacementFurnitureStorage::GetPlacedFurniture()) {
        const PlacementDefinition* furniture = PlacementCatalog::Get().Find(placed.FurnitureId);
        if (furniture)
            PlacedProp::Create(*furniture, placed.InstanceId, placed.Position, placed.Rotation, &object)
                ->object.SetLocalScale(placed.Scale);
        else
            LogWarning("PlacementSystem: saved furniture '{}' is missing from the catalog.",
                       placed.FurnitureId);
    }
}
