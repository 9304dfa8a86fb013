#pragma once
// Distances and casts against single shapes. For the sources of this folder only.

#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <btBulletCollisionCommon.h>

// A ray, or a sphere that moves along one.
struct CastLine {
    btVector3 from, direction; // of length 1
    btScalar length, radius;

    btVector3 At(btScalar distance) const { return from + direction * distance; }
};

struct CastResult {
    bool overlapsStart = false;
    btScalar distance = -1; // negative if nothing was hit
    btVector3 point, normal;
};

// Everything is in the space of the shape. If some triangles of a mesh overlap the start, the others can still be hit.
CastResult Cast(const btCollisionShape& shape, const CastLine& line);

// The nearest point of the shape; `point` itself if that lies inside.
btVector3 ClosestPoint(const btCollisionShape& shape, const btVector3& point);

// The distance between two convex shapes, negative if they overlap.
struct Gap {
    btScalar distance;
    btVector3 normal, point; // `normal` points away from the second shape, `point` lies on it
};
Gap GapBetween(const btConvexShape& a, const btTransform& aPose, const btConvexShape& b,
               const btTransform& bPose);

bool Overlaps(const btConvexShape& a, const btTransform& aPose, const btCollisionShape& b,
              const btTransform& bPose);

// Calls `visit(const btConvexShape& part, const btTransform& pose)` for a convex shape itself, or for the triangles of
// a mesh that lie near a box in the world.
template<class Visit> void ForEachPart(const btCollisionShape& shape, const btTransform& pose,
                                       const btVector3& min, const btVector3& max, Visit visit) {
    if (shape.isConvex()) return visit(static_cast<const btConvexShape&>(shape), pose);
    struct Triangles : btTriangleCallback {
        Triangles(const btTransform& pose, Visit& visit) : pose(pose), visit(visit) {}
        void processTriangle(btVector3* corners, int, int) override {
            btTriangleShape triangle(corners[0], corners[1], corners[2]);
            triangle.setMargin(0);
            visit(triangle, pose);
        }
        const btTransform& pose;
        Visit& visit;
    } triangles(pose, visit);
    btVector3 localMin, localMax;
    btTransformAabb(min, max, 0, pose.inverse(), localMin, localMax);
    static_cast<const btConcaveShape&>(shape).processAllTriangles(&triangles, localMin, localMax);
}
