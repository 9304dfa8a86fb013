#pragma once
#include "engine/math/Bounds.h"
#include "engine/math/Quat.h"
#include "engine/scene/Layers.h"
#include <span>
#include <vector>

class Body;
class Collider;
class Object;

// What a query has met; false when it met nothing.
struct Hit {
    Vec3 point, normal;  // of the surface; zero where the thing already overlapped the start
    float distance = -1; // from the start
    Ref<Collider> collider;
    Ref<Body> body;     // that the collider belongs to, if any
    Ref<Object> object; // of that body, else of the collider

    explicit operator bool() const { return distance >= 0; }
};

enum class Triggers { Hit, Ignore };

// Questions about the colliders of the running game. They see every pose as it was written last, also in the middle of
// a frame. Those that return many hits fill the given buffer without allocating: nearest first, things at the same
// distance in the order in which they came into the world. When there are more than fit, the farthest are left out.
class Physics {
public:
    static constexpr float Gravity = 9.81f;
    static constexpr float Unlimited = 1e6f;

    // Rays pass through what they start in, and through the backs of meshes.
    static Hit Raycast(Vec3 origin, Vec3 direction, float distance = Unlimited,
                       LayerMask layers = LayerMask::All, Triggers triggers = Triggers::Hit);
    static std::span<Hit> RaycastAll(std::span<Hit> buffer, Vec3 origin, Vec3 direction,
                                     float distance = Unlimited, LayerMask layers = LayerMask::All,
                                     Triggers triggers = Triggers::Hit);
    static Hit Linecast(Vec3 from, Vec3 to, LayerMask layers = LayerMask::All,
                        Triggers triggers = Triggers::Hit);

    // Leaves out what overlaps the sphere at its start. The other one reports it, at distance 0.
    static Hit SphereCast(Vec3 origin, float radius, Vec3 direction, float distance = Unlimited,
                          LayerMask layers = LayerMask::All, Triggers triggers = Triggers::Hit);
    static std::span<Hit> SphereCastAll(std::span<Hit> buffer, Vec3 origin, float radius, Vec3 direction,
                                        float distance = Unlimited, LayerMask layers = LayerMask::All,
                                        Triggers triggers = Triggers::Hit);

    static std::span<Hit> OverlapSphere(std::span<Hit> buffer, Vec3 center, float radius,
                                        LayerMask layers = LayerMask::All, Triggers triggers = Triggers::Hit);
    // The capsule around the line between two points.
    static std::span<Hit> OverlapCapsule(std::span<Hit> buffer, Vec3 from, Vec3 to, float radius,
                                         LayerMask layers = LayerMask::All,
                                         Triggers triggers = Triggers::Hit);
    static std::span<Hit> OverlapBox(std::span<Hit> buffer, Vec3 center, Vec3 size,
                                     Quat rotation = Quat::Identity, LayerMask layers = LayerMask::All,
                                     Triggers triggers = Triggers::Hit);

    // What stands still in a box, as triangles in the world: three corners each, seen from their front.
    static std::vector<Vec3> StillSurfaces(const Bounds& box, LayerMask layers);
};
