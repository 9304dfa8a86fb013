#include "engine/physics/Physics.h"
#include "engine/physics/PhysicsState.h"
#include "engine/physics/ShapeMath.h"
#include <BulletCollision/CollisionShapes/btShapeHull.h>

// Metres before a collider's box at which a cast begins, so that it never begins on the surface.
static constexpr float RunUp = 0.2f;

namespace {
struct Wanted {
    LayerMask layers;
    Triggers triggers;
    const BodyState* mover = nullptr; // if set, only colliders that this body can't push away

    bool Includes(const ColliderState& state) const {
        if (!layers.Has(state.collider.object.Layer())) return false;
        if (triggers == Triggers::Ignore && state.collider.IsTrigger()) return false;
        return !mover ||
               ((!state.body || state.body->body.IsKinematic()) && LayersMeet(state, *mover->solids[0]));
    }
};

// The sorted hits, in the caller's buffer.
class HitList {
public:
    explicit HitList(std::span<Hit> buffer) : _buffer(buffer) {}

    void Add(const Hit& hit) {
        size_t place = _count;
        while (place > 0 && ComesBefore(hit, _buffer[place - 1])) place--;
        if (place == _buffer.size()) return;
        if (_count < _buffer.size()) _count++;
        std::move_backward(_buffer.begin() + place, _buffer.begin() + _count - 1, _buffer.begin() + _count);
        _buffer[place] = hit;
    }
    // The distance up to which a hit could still get into the buffer.
    float Reach(float length) const {
        return _count && _count == _buffer.size() ? _buffer[_count - 1].distance : length;
    }
    std::span<Hit> Result() const { return _buffer.first(_count); }

private:
    static bool ComesBefore(const Hit& a, const Hit& b) {
        if (a.distance != b.distance) return a.distance < b.distance;
        return ColliderState::Of(*a.collider).id < ColliderState::Of(*b.collider).id;
    }

    std::span<Hit> _buffer;
    size_t _count = 0;
};
} // namespace

static Hit HitOn(const ColliderState& state, float distance, Vec3 point = {}, Vec3 normal = {}) {
    Body* body = state.body ? &state.body->body : nullptr;
    return {point, normal, distance, &state.collider, body, body ? &body->object : &state.collider.object};
}

// ---- Casts

namespace {
struct LineWalker : btBroadphaseRayCallback {
    LineWalker(const CastLine& line, const Wanted& wanted, bool reportsOverlaps, HitList& hits)
        : line(line), wanted(wanted), reportsOverlaps(reportsOverlaps), hits(hits) {
        for (int i = 0; i < 3; i++) {
            m_rayDirectionInverse[i] =
                line.direction[i] == 0 ? btScalar(BT_LARGE_FLOAT) : 1 / line.direction[i];
            m_signs[i] = m_rayDirectionInverse[i] < 0;
        }
        m_lambda_max = line.length;
    }

    // The part of the line that lies near a box. Casting only there keeps long lines exact.
    bool Clip(const btBroadphaseProxy* proxy, btScalar& enter, btScalar& leave) const {
        enter = 0;
        leave = hits.Reach(line.length);
        for (int i = 0; i < 3; i++) {
            btScalar a = (proxy->m_aabbMin[i] - line.radius - line.from[i]) * m_rayDirectionInverse[i];
            btScalar b = (proxy->m_aabbMax[i] + line.radius - line.from[i]) * m_rayDirectionInverse[i];
            enter = btMax(enter, btMin(a, b) - RunUp);
            leave = btMin(leave, btMax(a, b) + RunUp);
        }
        return enter <= leave;
    }

    bool process(const btBroadphaseProxy* proxy) override {
        btScalar enter, leave;
        if (!Clip(proxy, enter, leave)) return true;
        ForEachCollider(*proxy, [&](const ColliderState& state) {
            if (!wanted.Includes(state)) return;
            btTransform pose = state.WorldPose();
            btVector3 direction = line.direction * pose.getBasis();
            CastResult result =
                Cast(*state.shape, {pose.invXform(line.At(enter)), direction, leave - enter, line.radius});
            if (result.overlapsStart && reportsOverlaps)
                hits.Add(HitOn(state, 0));
            else if (result.distance >= 0)
                hits.Add(HitOn(state, enter + result.distance, FromBullet(pose * result.point),
                               FromBullet(pose.getBasis() * result.normal)));
        });
        return true;
    }

    const CastLine& line;
    const Wanted& wanted;
    const bool reportsOverlaps;
    HitList& hits;
};
} // namespace

static std::span<Hit> CastAll(std::span<Hit> buffer, Vec3 origin, float radius, Vec3 direction,
                              float distance, const Wanted& wanted, bool reportsOverlaps) {
    direction = direction.Normalized();
    if (direction == Vec3::Zero || !origin.IsFinite() || !(distance > 0)) return {};
    PhysicsState& state = PhysicsState::Get();
    state.SyncForQuery();
    HitList hits(buffer);
    CastLine line{ToBullet(origin), ToBullet(direction), std::min(distance, Physics::Unlimited), radius};
    LineWalker walker(line, wanted, reportsOverlaps, hits);
    btVector3 around(radius, radius, radius);
    state.broadphase.rayTest(line.from, line.At(line.length), walker, -around, around);
    return hits.Result();
}

Hit Physics::Raycast(Vec3 origin, Vec3 direction, float distance, LayerMask layers, Triggers triggers) {
    Hit hit;
    CastAll({&hit, 1}, origin, 0, direction, distance, {layers, triggers}, false);
    return hit;
}

std::span<Hit> Physics::RaycastAll(std::span<Hit> buffer, Vec3 origin, Vec3 direction, float distance,
                                   LayerMask layers, Triggers triggers) {
    return CastAll(buffer, origin, 0, direction, distance, {layers, triggers}, false);
}

Hit Physics::Linecast(Vec3 from, Vec3 to, LayerMask layers, Triggers triggers) {
    return Raycast(from, to - from, Distance(from, to), layers, triggers);
}

Hit Physics::SphereCast(Vec3 origin, float radius, Vec3 direction, float distance, LayerMask layers,
                        Triggers triggers) {
    Hit hit;
    CastAll({&hit, 1}, origin, radius, direction, distance, {layers, triggers}, false);
    return hit;
}

std::span<Hit> Physics::SphereCastAll(std::span<Hit> buffer, Vec3 origin, float radius, Vec3 direction,
                                      float distance, LayerMask layers, Triggers triggers) {
    return CastAll(buffer, origin, radius, direction, distance, {layers, triggers}, true);
}

btScalar FindObstacle(const BodyState& mover, const btVector3& from, const btVector3& to) {
    Hit hit;
    Vec3 way = FromBullet(to - from);
    CastAll({&hit, 1}, FromBullet(from), 0, way, way.Length(), {LayerMask::All, Triggers::Ignore, &mover},
            false);
    return hit.distance;
}

// ---- Overlaps

static std::span<Hit> OverlapAll(std::span<Hit> buffer, const btConvexShape& shape, const Pose& at,
                                 const Wanted& wanted) {
    btTransform pose = ToBullet(at);
    struct Walker : btBroadphaseAabbCallback {
        Walker(const btConvexShape& shape, const btTransform& pose, const Wanted& wanted, HitList& hits)
            : shape(shape), pose(pose), wanted(wanted), hits(hits) {}
        bool process(const btBroadphaseProxy* proxy) override {
            ForEachCollider(*proxy, [&](const ColliderState& state) {
                if (wanted.Includes(state) && Overlaps(shape, pose, *state.shape, state.WorldPose()))
                    hits.Add(HitOn(state, 0));
            });
            return true;
        }
        const btConvexShape& shape;
        const btTransform& pose;
        const Wanted& wanted;
        HitList& hits;
    };
    PhysicsState& state = PhysicsState::Get();
    state.SyncForQuery();
    HitList hits(buffer);
    Walker walker(shape, pose, wanted, hits);
    btVector3 min, max;
    shape.getAabb(pose, min, max);
    state.broadphase.aabbTest(min, max, walker);
    return hits.Result();
}

std::span<Hit> Physics::OverlapSphere(std::span<Hit> buffer, Vec3 center, float radius, LayerMask layers,
                                      Triggers triggers) {
    btSphereShape sphere(radius);
    return OverlapAll(buffer, sphere, {center, Quat::Identity}, {layers, triggers});
}

std::span<Hit> Physics::OverlapCapsule(std::span<Hit> buffer, Vec3 from, Vec3 to, float radius,
                                       LayerMask layers, Triggers triggers) {
    btCapsuleShape capsule(radius, Distance(from, to));
    return OverlapAll(buffer, capsule, {(from + to) / 2, Quat::FromTo(Vec3::Up, to - from)},
                      {layers, triggers});
}

std::span<Hit> Physics::OverlapBox(std::span<Hit> buffer, Vec3 center, Vec3 size, Quat rotation,
                                   LayerMask layers, Triggers triggers) {
    btBoxShape box(ToBullet(size / 2));
    return OverlapAll(buffer, box, {center, rotation}, {layers, triggers});
}

// ---- Surfaces

static void AddSurface(const btConvexShape& shape, const btTransform& pose, std::vector<Vec3>& corners) {
    btShapeHull hull(&shape);
    if (shape.getShapeType() == TRIANGLE_SHAPE_PROXYTYPE) {
        for (const btVector3& corner : static_cast<const btTriangleShape&>(shape).m_vertices1)
            corners.push_back(FromBullet(pose * corner));
        return;
    }
    hull.buildHull(0);
    for (int i = 0; i + 2 < hull.numIndices(); i += 3) {
        const unsigned* index = hull.getIndexPointer() + i;
        const btVector3* points = hull.getVertexPointer();
        btVector3 a = points[index[0]], b = points[index[1]], c = points[index[2]];
        if ((b - a).cross(c - a).dot(a) < 0) std::swap(b, c); // fronts look away from the middle, which is the origin
        for (const btVector3& corner : {a, b, c}) corners.push_back(FromBullet(pose * corner));
    }
}

std::vector<Vec3> Physics::StillSurfaces(const Bounds& box, LayerMask layers) {
    struct Walker : btBroadphaseAabbCallback {
        bool process(const btBroadphaseProxy* proxy) override {
            ForEachCollider(*proxy, [&](const ColliderState& state) {
                if (state.body || !Wanted{layers, Triggers::Ignore}.Includes(state)) return;
                ForEachPart(*state.shape, state.WorldPose(), min, max,
                            [&](const btConvexShape& part, const btTransform& pose) {
                                AddSurface(part, pose, corners);
                            });
            });
            return true;
        }
        LayerMask layers;
        btVector3 min, max;
        std::vector<Vec3> corners;
    } walker;
    walker.layers = layers;
    walker.min = ToBullet(box.min);
    walker.max = ToBullet(box.max);
    PhysicsState& state = PhysicsState::Get();
    state.SyncForQuery();
    state.broadphase.aabbTest(walker.min, walker.max, walker);
    return std::move(walker.corners);
}
