#include "world/DecorationManager.h"
#include "engine/math/Random.h"
#include "engine/physics/Physics.h"
#include "engine/recipes/Mesh.h"
#include "engine/recipes/Terrain.h"
#include "engine/scene/Time.h"
#include "world/IslandGround.h"

FIELDS(DecorationManager::DecorationType, InstanceName, MeshSize, Density, PositionRandomness,
       RotationRandomness, ScaleRange)
FIELDS(DecorationManager, _ground, _decorationTypes, _minHeight)

static constexpr float AreaSize = 150; // metres; length of each side
static constexpr float RayHeight = 100;

Routine DecorationManager::Decorate() {
    co_await Until([] { return !IslandGround::IsBuilding; });
    Random random(1); // a fixed seed gives the same result on all machines
    for (DecorationType& type : _decorationTypes) {
        type.SplitBatches = Strew(type, object.Position(), _minHeight, random);
        if (!Time::IsSteady()) co_await NextFrame{}; // spreads the work over several frames
    }
    TakeGrowths();
    _batchesSplit = true;
    SendBatchesToInstanceManager(true);
}

void DecorationManager::OnEnable() {
    _instance = this;
    if (_batchesSplit) SendBatchesToInstanceManager(true);
}

void DecorationManager::OnDisable() { SendBatchesToInstanceManager(false); }

void DecorationManager::ToggleLevelDecorations(bool to) {
    _staticRenderDecorations = to;
    if (_instance && _instance->_batchesSplit) _instance->SendBatchesToInstanceManager(to);
}

void DecorationManager::SendBatchesToInstanceManager(bool enable) {
    static const std::vector<InstanceManager::Batch> none;
    bool isShown = enable && _staticRenderDecorations;
    for (const DecorationType& type : _decorationTypes)
        InstanceManager::ReplaceBatches(type.InstanceName, isShown ? type.SplitBatches : none);
}

void DecorationManager::TakeGrowths() {
    if (!_ground || !_ground->GetTerrain()) return;
    const Mat4& island = _ground->object.Matrix();
    for (const Terrain::Growth& growth : _ground->GetTerrain()->Growths()) {
        if (growth.isSolid || !growth.mesh) continue;
        DecorationType& type = TypeOf(growth.mesh->Name());
        for (const Terrain::Pose& pose : growth.poses)
            InstanceManager::Append(
                type.SplitBatches, island * Mat4::Pose(pose.position, pose.rotation, Vec3::One * pose.scale));
    }
}

DecorationManager::DecorationType& DecorationManager::TypeOf(std::string_view instanceName) {
    for (DecorationType& type : _decorationTypes)
        if (type.InstanceName == instanceName) return type;
    _decorationTypes.push_back({std::string(instanceName)});
    return _decorationTypes.back();
}

// ---- Placing

// Returns the ground at this place, if the whole decoration fits on it.
static Hit FindGround(Vec3 place, float meshSize, float minHeight) {
    static const LayerMask level = LayerMask::Of({"Level"}), blocked = LayerMask::Of({"DecorationBlock"});
    Hit middle;
    float h = meshSize / 2;
    for (Vec3 corner : {Vec3{-h, 0, -h}, Vec3{h, 0, h}, Vec3{-h, 0, h}, Vec3{h, 0, -h}, Vec3{}}) {
        Vec3 above = place + corner + Vec3::Up * RayHeight;
        middle = Physics::Raycast(above, -Vec3::Up, RayHeight - minHeight, level);
        if (!middle || Physics::Raycast(above, -Vec3::Up, 2 * RayHeight, blocked)) return {};
    }
    return middle;
}

std::vector<InstanceManager::Batch> DecorationManager::Strew(const DecorationType& type, Vec3 middle,
                                                             float minHeight, Random& random) {
    std::vector<InstanceManager::Batch> batches;
    // std::nearbyint rounds halves to the even number.
    auto count = static_cast<int>(std::nearbyint(AreaSize / type.MeshSize * type.Density));
    float half = static_cast<float>(count) * 0.5f, spacing = type.MeshSize / type.Density;
    float stray = type.PositionRandomness * type.MeshSize * 0.5f;
    for (int j = 0; j < count; j++)
        for (int k = 0; k < count; k++) {
            float turn = random.Float(-type.RotationRandomness, type.RotationRandomness);
            float x = random.Float(-stray, stray), z = random.Float(-stray, stray);
            float scale = random.Float(type.ScaleRange);
            Vec3 cell{static_cast<float>(j) - half, 0, static_cast<float>(k) - half};
            Hit ground = FindGround(middle + cell * spacing + Vec3{x, 0, z}, type.MeshSize, minHeight);
            if (!ground) continue;
            Quat rotation = Quat::FromTo(Vec3::Up, ground.normal) * Quat::Euler(0, turn, 0);
            InstanceManager::Append(batches, Mat4::Pose(ground.point, rotation, Vec3::One * scale));
        }
    return batches;
}
