#include "world/IslandGround.h"
#include "GameFramework/Timer.h"
#include "engine/physics/Collider.h"
#include "engine/recipes/Mesh.h"
#include "engine/recipes/Terrain.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Time.h"
#include <algorithm>
#include <future>
#include <span>

FIELDS(IslandGround, _terrain)

using Shape = std::shared_ptr<const MeshData>;

namespace {
// A mesh that stands at some places of the island.
struct Surface {
    std::string name;
    Shape shape;
    std::span<const Terrain::Pose> poses;
    bool isGround; // decorations only lie on the ground
    std::shared_ptr<const void> prepared;
};
} // namespace

// Leaves out the parts that move in the wind, so that nobody gets stuck in leaves or nets.
static Shape FirmPart(const Mesh& mesh) {
    const MeshData& whole = mesh.Data();
    auto firm = std::make_shared<MeshData>();
    for (size_t i = 0; i + 2 < whole.indices.size(); i += 3) {
        auto corners = std::span(whole.indices).subspan(i, 3);
        auto sways = [&](uint32_t corner) { return whole.vertices[corner].uv.y > 0; };
        if (std::ranges::none_of(corners, sways))
            firm->indices.insert(firm->indices.end(), corners.begin(), corners.end());
    }
    if (firm->indices.size() == whole.indices.size()) return mesh.Shared();
    firm->vertices = whole.vertices;
    return firm;
}

static std::vector<Surface> FindSurfaces(const Terrain& terrain) {
    static constexpr Terrain::Pose center;
    std::vector<Surface> surfaces;
    for (const auto& chunk : terrain.Chunks())
        surfaces.push_back({"Ground", chunk->Shared(), {&center, 1}, true, {}});
    for (const Terrain::Growth& growth : terrain.Growths())
        if (growth.isSolid && growth.mesh)
            surfaces.push_back(
                {std::string(growth.mesh->Name()), FirmPart(*growth.mesh), growth.poses, false, {}});
    std::erase_if(surfaces, [](const Surface& surface) { return surface.shape->indices.empty(); });
    for (Surface& surface : surfaces) surface.prepared = MeshCollider::Prepare(surface.shape);
    return surfaces;
}

static void Add(Object& parent, const Surface& surface, const Terrain::Pose& pose, int layer) {
    Object* object = Object::Create(surface.name, &parent);
    object->SetTag("Level");
    object->SetLayer(layer);
    object->SetLocalPose(pose.position, pose.rotation);
    object->SetLocalScale(Vec3::One * pose.scale);
    object->Add<MeshCollider>()->SetMesh(surface.shape);
}

Routine IslandGround::Build() {
    static const int level = Layers::Find("Level"), noDecorations = Layers::Find("DecorationBlock");
    // Players may leave before the work is done, and nothing may wait for it then, as a future of std::async would.
    auto work = std::make_shared<std::packaged_task<std::vector<Surface>()>>(
        [terrain = _terrain] { return FindSurfaces(*terrain); });
    std::future<std::vector<Surface>> surfaces = work->get_future();
    GameFramework::Timer::Thread().ToThread([work] { (*work)(); });
    auto isDone = [&] { return surfaces.wait_for(std::chrono::seconds(0)) == std::future_status::ready; };
    if (!Time::IsSteady()) co_await Until(isDone);
    for (const Surface& surface : surfaces.get()) {
        _prepared.push_back(surface.prepared);
        for (const Terrain::Pose& pose : surface.poses) {
            Add(object, surface, pose, level);
            if (!surface.isGround) Add(object, surface, pose, noDecorations);
        }
    }
    IsBuilding = false;
}
