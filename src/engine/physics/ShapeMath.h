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
    btScalar distance = -1; // negative: nothing was met on the way
    btVector3 point, normal;
};

// All in the space of the shape. Of a mesh that overlaps the start, the triangles that don't are still met.
CastResult Cast(const btCollisionShape& shape, const CastLine& line);

// The given point itself where it lies inside.
btVector3 ClosestPoint(const btCollisionShape& shape, const btVector3& point);

// How far two convex shapes are apart, negative where they overlap.
struct Gap {
    btScalar distance;
    btVector3 normal, point; // away from the second, and the place on it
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
