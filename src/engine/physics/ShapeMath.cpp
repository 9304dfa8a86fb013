#include "engine/physics/ShapeMath.h"
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

static constexpr btScalar Touching = 1e-4f;
static constexpr int MostSteps = 64;

static btScalar Clamp(btScalar value, btScalar limit) { return btMax(-limit, btMin(limit, value)); }

// ---- Closest points

static btVector3 ClosestOnTriangle(const btTriangleShape& triangle, const btVector3& p) {
    const btVector3 &a = triangle.m_vertices1[0], &b = triangle.m_vertices1[1], &c = triangle.m_vertices1[2];
    // Which corner, edge or face is nearest follows from where the point lies along the edges.
    btVector3 ab = b - a, ac = c - a;
    btScalar d1 = ab.dot(p - a), d2 = ac.dot(p - a);
    if (d1 <= 0 && d2 <= 0) return a;
    btScalar d3 = ab.dot(p - b), d4 = ac.dot(p - b);
    if (d3 >= 0 && d4 <= d3) return b;
    btScalar vc = d1 * d4 - d3 * d2;
    if (vc <= 0 && d1 >= 0 && d3 <= 0) return a + ab * (d1 / (d1 - d3));
    btScalar d5 = ab.dot(p - c), d6 = ac.dot(p - c);
    if (d6 >= 0 && d5 <= d6) return c;
    btScalar vb = d5 * d2 - d1 * d6;
    if (vb <= 0 && d2 >= 0 && d6 <= 0) return a + ac * (d2 / (d2 - d6));
    btScalar va = d3 * d6 - d5 * d4;
    if (va <= 0 && d4 >= d3 && d5 >= d6) return b + (c - b) * ((d4 - d3) / ((d4 - d3) + (d5 - d6)));
    btScalar sum = va + vb + vc;
    return sum > 0 ? a + ab * (vb / sum) + ac * (vc / sum) : a;
}

namespace {
// The nearest point of a shape without its rounding: a sphere's centre, or a point on a capsule's middle line.
struct Core {
    btVector3 point;
    btScalar rounding;
};
} // namespace

static Core CoreNear(const btConvexShape& shape, const btVector3& p) {
    switch (shape.getShapeType()) {
    case BOX_SHAPE_PROXYTYPE: {
        btVector3 half = static_cast<const btBoxShape&>(shape).getHalfExtentsWithMargin();
        return {{Clamp(p.x(), half.x()), Clamp(p.y(), half.y()), Clamp(p.z(), half.z())}, 0};
    }
    case SPHERE_SHAPE_PROXYTYPE:
        return {{0, 0, 0}, static_cast<const btSphereShape&>(shape).getRadius()};
    case CAPSULE_SHAPE_PROXYTYPE: {
        const auto& capsule = static_cast<const btCapsuleShape&>(shape);
        btVector3 onLine(0, 0, 0);
        onLine[capsule.getUpAxis()] = Clamp(p[capsule.getUpAxis()], capsule.getHalfHeight());
        return {onLine, capsule.getRadius()};
    }
    case TRIANGLE_SHAPE_PROXYTYPE:
        return {ClosestOnTriangle(static_cast<const btTriangleShape&>(shape), p), 0};
    default: {
        btSphereShape dot(0);
        btGjkEpaSolver2::sResults result;
        btTransform there(btQuaternion::getIdentity(), p);
        bool isOutside =
            btGjkEpaSolver2::Distance(&dot, there, &shape, btTransform::getIdentity(), p, result);
        return {isOutside ? result.witnesses[1] : p, shape.getMargin()};
    }
    }
}

static btVector3 ClosestOnConvex(const btConvexShape& shape, const btVector3& p) {
    Core core = CoreNear(shape, p);
    btScalar distance = (p - core.point).length();
    return distance <= core.rounding ? p : core.point + (p - core.point) * (core.rounding / distance);
}

btVector3 ClosestPoint(const btCollisionShape& shape, const btVector3& point) {
    if (shape.isConvex()) return ClosestOnConvex(static_cast<const btConvexShape&>(shape), point);
    btVector3 min, max, nearest = point;
    shape.getAabb(btTransform::getIdentity(), min, max);
    btScalar farthest = (max - min).length() + (point - (min + max) / 2).length();
    // Searches boxes around the point, each larger than the one before, until one surely holds the nearest triangle.
    for (btScalar reach = btMin(btScalar(1), farthest);; reach *= 4) {
        btScalar best = reach;
        btVector3 around(reach, reach, reach);
        ForEachPart(shape, btTransform::getIdentity(), point - around, point + around,
                    [&](const btConvexShape& triangle, const btTransform&) {
                        btVector3 candidate = ClosestOnConvex(triangle, point);
                        btScalar distance = (candidate - point).length();
                        if (distance > best) return;
                        best = distance;
                        nearest = candidate;
                    });
        if (best < reach || reach >= farthest) return nearest;
    }
}

// ---- Casts

// The whole convex shape lies behind the plane through its closest point, at a right angle to the way there. So the
// cast can safely go on to that plane. After a few such steps it reaches the surface.
static CastResult CastOnConvex(const btConvexShape& shape, const CastLine& line) {
    CastResult result;
    btScalar distance = 0;
    for (int i = 0; i < MostSteps && distance <= line.length; i++) {
        Core core = CoreNear(shape, line.At(distance));
        btVector3 away = line.At(distance) - core.point;
        btScalar length = away.length(), gap = length - core.rounding - line.radius;
        if (gap <= Touching && i == 0) {
            result.overlapsStart = true;
            return result;
        }
        if (length > Touching) result.normal = away / length; // else the last normal is more exact
        if (gap <= Touching) {
            result.distance = distance;
            result.point = core.point + result.normal * core.rounding;
            return result;
        }
        btScalar approach = -result.normal.dot(line.direction);
        if (approach < 1e-5f) return result;
        distance += gap / approach;
    }
    return result;
}

static CastResult RayOnTriangle(const btTriangleShape& triangle, const CastLine& line) {
    const btVector3 &a = triangle.m_vertices1[0], &b = triangle.m_vertices1[1], &c = triangle.m_vertices1[2];
    btVector3 ab = b - a, ac = c - a, normal = ab.cross(ac), toA = a - line.from;
    btScalar facing = normal.dot(line.direction);
    CastResult result;
    if (facing >= 0) return result; // from behind
    btVector3 turned = toA.cross(line.direction);
    btScalar u = ac.dot(turned) / facing, v = -ab.dot(turned) / facing, distance = normal.dot(toA) / facing;
    // Triangles overlap a little at their edges, so that no ray gets through between two of them.
    if (u < -1e-5f || v < -1e-5f || u + v > 1 + 2e-5f || distance < 0 || distance > line.length)
        return result;
    result.distance = distance;
    result.point = line.At(distance);
    result.normal = normal.normalized();
    return result;
}

static CastResult CastOnTriangle(const btTriangleShape& triangle, const CastLine& line) {
    if (line.radius == 0) return RayOnTriangle(triangle, line);
    btVector3 normal;
    triangle.calcNormal(normal);
    return normal.dot(line.direction) < 0 ? CastOnConvex(triangle, line) : CastResult();
}

CastResult Cast(const btCollisionShape& shape, const CastLine& line) {
    if (shape.isConvex()) return CastOnConvex(static_cast<const btConvexShape&>(shape), line);
    const auto& mesh = static_cast<const btScaledBvhTriangleMeshShape&>(shape);
    const btVector3& scale = mesh.getLocalScaling();
    struct Triangles : btTriangleCallback {
        Triangles(const CastLine& line, const btVector3& scale) : line(line), scale(scale) {}
        void processTriangle(btVector3* corners, int, int) override {
            btTriangleShape triangle(corners[0] * scale, corners[1] * scale, corners[2] * scale);
            CastResult hit = CastOnTriangle(triangle, line);
            nearest.overlapsStart |= hit.overlapsStart;
            if (hit.distance < 0 || (nearest.distance >= 0 && hit.distance >= nearest.distance)) return;
            bool overlapsStart = nearest.overlapsStart;
            nearest = hit;
            nearest.overlapsStart = overlapsStart;
        }
        const CastLine& line;
        const btVector3& scale;
        CastResult nearest;
    } triangles(line, scale);
    btVector3 radius = btVector3(line.radius, line.radius, line.radius) / scale.absolute();
    // Bullet's functions only read the shape, but aren't const.
    auto* unscaled = const_cast<btScaledBvhTriangleMeshShape&>(mesh).getChildShape();
    unscaled->performConvexcast(&triangles, line.from / scale, line.At(line.length) / scale, -radius, radius);
    return triangles.nearest;
}

// ---- Overlaps

Gap GapBetween(const btConvexShape& a, const btTransform& aPose, const btConvexShape& b,
               const btTransform& bPose) {
    btScalar rounding = a.getMargin() + b.getMargin();
    btVector3 guess = aPose.getOrigin() - bPose.getOrigin();
    btGjkEpaSolver2::sResults result;
    if (btGjkEpaSolver2::Distance(&a, aPose, &b, bPose, guess, result)) {
        btVector3 normal = (result.witnesses[0] - result.witnesses[1]).safeNormalize();
        return {result.distance - rounding, normal, result.witnesses[1] + normal * b.getMargin()};
    }
    // The shapes overlap by more than their roundings.
    if (!btGjkEpaSolver2::Penetration(&a, aPose, &b, bPose, guess, result))
        return {-rounding, guess.safeNormalize(), bPose.getOrigin()};
    btVector3 out = result.witnesses[1] - result.witnesses[0];
    return {-out.length(), out.safeNormalize(), result.witnesses[1]};
}

bool Overlaps(const btConvexShape& a, const btTransform& aPose, const btCollisionShape& b,
              const btTransform& bPose) {
    btVector3 min, max;
    a.getAabb(aPose, min, max);
    bool found = false;
    ForEachPart(b, bPose, min, max, [&](const btConvexShape& part, const btTransform& pose) {
        found = found || GapBetween(a, aPose, part, pose).distance <= 0;
    });
    return found;
}
