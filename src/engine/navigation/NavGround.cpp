/*
 * Turns loose triangles into a Detour navigation mesh and finds points and paths on it. Build goes
 * through fixed stages: MakeConfig converts metres into cells, FindPolygons lets Recast fill a
 * grid and trace polygons around the walkable parts, and MakeMesh packs these for Detour. The
 * query and the crowd are then set up on the finished mesh. A failure in any stage ends in null,
 * and the intermediate results free themselves. Build uses only its arguments and objects of its
 * own, which lets it run beside the main thread.
 */
#include "engine/navigation/NavGround.h"
#include "engine/math/Math.h"
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/Recast.h>

// More cells follow walls more closely, but halving the cell size makes four times as many columns
// in the grid.
static constexpr float CellsPerRadius = 2;
static constexpr int MostAgents = 64;
static constexpr int MostSearched = 8192; // polygons; enough from end to end of an overgrown island
// Radius in metres for which the crowd lays out its neighbour search.
static constexpr float LargestAgent = 1;
static constexpr unsigned short Walkable = 1;
static constexpr int MostPolygons = 256, MostCorners = 128; // of one way
static constexpr float NearEnd = 2;                         // metres that the ends of a way may be away from the ground

namespace {
// One deleter with an overload for each Recast type, so that Owned fits them all.
struct FreeRecast {
    void operator()(rcHeightfield* field) const { rcFreeHeightField(field); }
    void operator()(rcCompactHeightfield* field) const { rcFreeCompactHeightfield(field); }
    void operator()(rcContourSet* contours) const { rcFreeContourSet(contours); }
    void operator()(rcPolyMesh* mesh) const { rcFreePolyMesh(mesh); }
    void operator()(rcPolyMeshDetail* mesh) const { rcFreePolyMeshDetail(mesh); }
};
template<class T> using Owned = std::unique_ptr<T, FreeRecast>;

// The polygons that can be walked on, and their exact heights.
struct Polygons {
    Owned<rcPolyMesh> flat{rcAllocPolyMesh()};
    Owned<rcPolyMeshDetail> heights{rcAllocPolyMeshDetail()};
};
} // namespace

// With a radius of 0.3 m a cell is 0.15 m wide and 0.075 m high, and a box 100 m wide becomes 667
// cells. The fields that start with "walkable", except the slope, count cells.
static rcConfig MakeConfig(const NavSettings& settings) {
    rcConfig config{};
    config.cs = settings.agentRadius / CellsPerRadius;
    config.ch = config.cs / 2;
    config.walkableSlopeAngle = settings.maxSlope;
    // The height is rounded up and the climb down, so rounding never admits a gap that is too low
    // or a step that is too high. A step of 0.4 m is 5.33 cells and becomes 5.
    config.walkableHeight = static_cast<int>(std::ceil(settings.agentHeight / config.ch));
    config.walkableClimb = static_cast<int>(settings.stepHeight / config.ch);
    config.walkableRadius = static_cast<int>(std::ceil(settings.agentRadius / config.cs));
    config.maxEdgeLen = static_cast<int>(12 / config.cs);
    config.maxSimplificationError = 1.3f;
    // Areas count cells: at 0.15 m, 64 cells are 1.44 m² and 400 are 9 m². Isolated regions below
    // the first are dropped; those below the second are merged into neighbours where possible.
    config.minRegionArea = 64;
    config.mergeRegionArea = 400;
    // Detour can't take polygons with more corners than this.
    config.maxVertsPerPoly = DT_VERTS_PER_POLYGON;
    config.detailSampleDist = config.cs * 6;
    config.detailSampleMaxError = config.ch;
    rcVcopy(config.bmin, &settings.box.min.x);
    rcVcopy(config.bmax, &settings.box.max.x);
    rcCalcGridSize(config.bmin, config.bmax, config.cs, &config.width, &config.height);
    return config;
}

// The corners must not be empty, because the address of the first one is taken; Build checks that
// beforehand.
static bool FindPolygons(const std::vector<Vec3>& corners, const rcConfig& config, Polygons& polygons) {
    rcContext context(false);
    Owned<rcHeightfield> solid(rcAllocHeightfield());
    if (!rcCreateHeightfield(&context, *solid, config.width, config.height, config.bmin, config.bmax,
                             config.cs, config.ch))
        return false;
    int count = static_cast<int>(corners.size() / 3);
    std::vector<int> indices(corners.size());
    // Triangles share no corners here, so each index is its own position: six corners make the
    // triangles 0 1 2 and 3 4 5.
    for (size_t i = 0; i < indices.size(); i++) indices[i] = static_cast<int>(i);
    // Starts as zero, which Recast reads as not walkable. Marking changes only triangles that are
    // flat enough; the steep ones still enter the grid as obstacles.
    std::vector<unsigned char> areas(count);
    const float* points = &corners[0].x;
    rcMarkWalkableTriangles(&context, config.walkableSlopeAngle, points, count * 3, indices.data(), count,
                            areas.data());
    if (!rcRasterizeTriangles(&context, points, count * 3, indices.data(), areas.data(), count, *solid,
                              config.walkableClimb))
        return false;
    // This filter comes before the one for ledges, since it can make spans walkable again that the
    // ledge filter has ruled out.
    rcFilterLowHangingWalkableObstacles(&context, config.walkableClimb, *solid);
    rcFilterLedgeSpans(&context, config.walkableHeight, config.walkableClimb, *solid);
    rcFilterWalkableLowHeightSpans(&context, config.walkableHeight, *solid);

    Owned<rcCompactHeightfield> open(rcAllocCompactHeightfield());
    Owned<rcContourSet> contours(rcAllocContourSet());
    // Each step needs the result of the one before, and the chain stops at the first failure.
    // Eroding by the agent's radius keeps the polygons away from walls, so that later searches can
    // treat an agent as a point.
    return rcBuildCompactHeightfield(&context, config.walkableHeight, config.walkableClimb, *solid, *open) &&
           rcErodeWalkableArea(&context, config.walkableRadius, *open) &&
           rcBuildDistanceField(&context, *open) &&
           rcBuildRegions(&context, *open, 0, config.minRegionArea, config.mergeRegionArea) &&
           rcBuildContours(&context, *open, config.maxSimplificationError, config.maxEdgeLen, *contours) &&
           rcBuildPolyMesh(&context, *contours, config.maxVertsPerPoly, *polygons.flat) &&
           rcBuildPolyMeshDetail(&context, *polygons.flat, *open, config.detailSampleDist,
                                 config.detailSampleMaxError, *polygons.heights);
}

static std::unique_ptr<dtNavMesh, NavGround::Free> MakeMesh(const Polygons& polygons, const rcConfig& config,
                                                            const NavSettings& settings) {
    const rcPolyMesh& flat = *polygons.flat;
    const rcPolyMeshDetail& heights = *polygons.heights;
    // A default dtQueryFilter passes only polygons that have some flag set. Without this line the
    // searches would find nothing.
    std::fill_n(flat.flags, flat.npolys, Walkable);
    dtNavMeshCreateParams params{};
    params.verts = flat.verts;
    params.vertCount = flat.nverts;
    params.polys = flat.polys;
    params.polyAreas = flat.areas;
    params.polyFlags = flat.flags;
    params.polyCount = flat.npolys;
    params.nvp = flat.nvp;
    params.detailMeshes = heights.meshes;
    params.detailVerts = heights.verts;
    params.detailVertsCount = heights.nverts;
    params.detailTris = heights.tris;
    params.detailTriCount = heights.ntris;
    // These three are in metres, unlike their namesakes in the config.
    params.walkableHeight = settings.agentHeight;
    params.walkableRadius = settings.agentRadius;
    params.walkableClimb = settings.stepHeight;
    rcVcopy(params.bmin, flat.bmin);
    rcVcopy(params.bmax, flat.bmax);
    params.cs = config.cs;
    params.ch = config.ch;
    // The tree speeds up the search for polygons near a point.
    params.buildBvTree = true;
    unsigned char* data = nullptr;
    int size = 0;
    if (!dtCreateNavMeshData(&params, &data, &size)) return nullptr;
    std::unique_ptr<dtNavMesh, NavGround::Free> mesh(dtAllocNavMesh());
    // On success the mesh owns the data and frees it with the tile; after a failure it must be
    // freed here.
    if (dtStatusSucceed(mesh->init(data, size, DT_TILE_FREE_DATA))) return mesh;
    dtFree(data);
    return nullptr;
}

std::unique_ptr<NavGround> NavGround::Build(const std::vector<Vec3>& corners, const NavSettings& settings) {
    rcConfig config = MakeConfig(settings);
    Polygons polygons;
    if (corners.empty() || !FindPolygons(corners, config, polygons)) return nullptr;
    auto ground = std::make_unique<NavGround>();
    ground->mesh = MakeMesh(polygons, config, settings);
    // The query and the crowd both keep a pointer to the mesh. NavGround declares the mesh first,
    // so it is destroyed last.
    ground->query.reset(dtAllocNavMeshQuery());
    ground->crowd.reset(dtAllocCrowd());
    if (!ground->mesh || dtStatusFailed(ground->query->init(ground->mesh.get(), MostSearched)) ||
        !ground->crowd->init(MostAgents, LargestAgent, ground->mesh.get()))
        return nullptr;
    return ground;
}

// The result is 0 when nothing is near enough; `point` may be used only when it isn't 0.
dtPolyRef NavGround::FindPoint(Vec3 near, float distance, Vec3& point) const {
    Vec3 reach = Vec3::One * distance;
    dtQueryFilter filter;
    dtPolyRef polygon = 0;
    query->findNearestPoly(&near.x, &reach.x, &filter, &polygon, &point.x);
    // The search covers a box, whose corners are farther away than its sides: with a distance of 2
    // m, a corner is 3.46 m off. This check cuts the box down to a sphere.
    return polygon && Distance(near, point) <= distance ? polygon : 0;
}

std::vector<Vec3> NavGround::FindPath(Vec3 from, Vec3 to) const {
    Vec3 start, end;
    dtPolyRef first = FindPoint(from, NearEnd, start), last = FindPoint(to, NearEnd, end);
    if (!first || !last) return {};
    dtQueryFilter filter;
    dtPolyRef polygons[MostPolygons];
    int count = 0;
    query->findPath(first, last, &start.x, &end.x, &filter, polygons, &count, MostPolygons);
    // Detour also returns a partial path, towards the reachable polygon nearest to the goal. Only
    // one that ends in the goal's polygon counts as a way.
    if (count == 0 || polygons[count - 1] != last) return {};
    std::vector<Vec3> corners(MostCorners);
    int cornerCount = 0;
    query->findStraightPath(&start.x, &end.x, polygons, count, &corners[0].x, nullptr, nullptr, &cornerCount,
                            MostCorners);
    // Drops the unused places; at most MostCorners have been filled.
    corners.resize(cornerCount);
    return corners;
}
