#pragma once
// For the sources of this folder only.

#include "engine/math/Bounds.h"
#include <memory>
#include <recastnavigation/DetourCrowd.h>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <vector>

static_assert(sizeof(Vec3) == 3 * sizeof(float)); // the library takes points as three floats

struct NavSettings {
    Bounds box;
    float agentRadius, agentHeight, stepHeight, maxSlope;
};

// The ground as Recast and Detour know it.
struct NavGround {
    struct Free {
        void operator()(dtNavMesh* mesh) const { dtFreeNavMesh(mesh); }
        void operator()(dtNavMeshQuery* query) const { dtFreeNavMeshQuery(query); }
        void operator()(dtCrowd* crowd) const { dtFreeCrowd(crowd); }
    };

    // Takes triangles, three corners each. Returns null when nobody could walk anywhere. May run on any thread.
    static std::unique_ptr<NavGround> Build(const std::vector<Vec3>& corners, const NavSettings& settings);

    // 0 when there is no ground within the distance.
    dtPolyRef FindPoint(Vec3 near, float distance, Vec3& point) const;
    std::vector<Vec3> FindPath(Vec3 from, Vec3 to) const;

    std::unique_ptr<dtNavMesh, Free> mesh;
    std::unique_ptr<dtNavMeshQuery, Free> query;
    std::unique_ptr<dtCrowd, Free> crowd;
};
