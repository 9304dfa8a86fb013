#pragma once
#include "engine/math/Bounds.h"
#include "engine/scene/Component.h"
#include <memory>

class Body;
class btCollisionShape;
struct ColliderState;
struct MeshData;

// How a surface rubs and bounces. Of two surfaces that touch, the friction lies between theirs, and one that is
// perfectly slippery wins; of their bounciness the greater counts. A body has the grip of its first collider.
struct SurfaceGrip {
    RECORD(SurfaceGrip)
    float friction = 0.6f;
    float bounciness = 0; // the share of an impact's speed that remains
    bool operator==(const SurfaceGrip&) const = default;
};

// A shape that others bump into or, if it is a trigger, only notice. It is part of the nearest Body on its object or
// above it and stands still without one. Everything about it can change at any time, its scale, layer and parent too.
class Collider : public Component {
    COMPONENT(Collider, Component)
public:
    Collider();
    ~Collider() override;

    bool IsTrigger() const { return _trigger; }
    void SetTrigger(bool trigger);
    const SurfaceGrip& Grip() const { return _grip; }
    void SetGrip(const SurfaceGrip& grip);
    Vec3 Center() const { return _center; }
    void SetCenter(Vec3 center);

    Body* AttachedBody() const;
    // In the world; empty while the collider isn't running.
    Bounds GetBounds() const;
    // The nearest point of it; the given one itself where that lies inside.
    Vec3 ClosestPoint(Vec3 worldPoint) const;

protected:
    void OnEnable() override;
    void OnDisable() override;
    // After a change of what MakeShape reads.
    void Reshape();

private:
    friend struct ColliderState;
    // A shape around its middle. One that moves freely must be a solid volume.
    virtual std::unique_ptr<btCollisionShape> MakeShape(Vec3 scale, bool movesFreely) const = 0;
    virtual Vec3 Middle(bool /*movesFreely*/) const { return _center; }

    Vec3 _center;
    bool _trigger = false;
    SurfaceGrip _grip;
    std::unique_ptr<ColliderState> _state; // while it is running
};

class BoxCollider : public Collider {
    COMPONENT(BoxCollider, Collider)
public:
    Vec3 Size() const { return _size; }
    void SetSize(Vec3 size);

private:
    std::unique_ptr<btCollisionShape> MakeShape(Vec3 scale, bool movesFreely) const override;
    Vec3 _size = Vec3::One;
};

class SphereCollider : public Collider {
    COMPONENT(SphereCollider, Collider)
public:
    float Radius() const { return _radius; }
    void SetRadius(float radius);

private:
    std::unique_ptr<btCollisionShape> MakeShape(Vec3 scale, bool movesFreely) const override;
    float _radius = 0.5f;
};

ENUM(Axis, X, Y, Z)

class CapsuleCollider : public Collider {
    COMPONENT(CapsuleCollider, Collider)
public:
    float Radius() const { return _radius; }
    void SetRadius(float radius);
    float Height() const { return _height; } // with both round ends
    void SetHeight(float height);

private:
    std::unique_ptr<btCollisionShape> MakeShape(Vec3 scale, bool movesFreely) const override;
    float _radius = 0.5f, _height = 2;
    Axis _along = Axis::Y;
};

// The triangles of a mesh, which others bump into from their front alone. A convex one is a solid volume around
// all its points, as it always is on a body that moves freely.
class MeshCollider : public Collider {
    COMPONENT(MeshCollider, Collider)
public:
    const std::shared_ptr<const MeshData>& Mesh() const { return _mesh; }
    void SetMesh(std::shared_ptr<const MeshData> mesh);
    bool IsConvex() const { return _convex; }
    void SetConvex(bool convex);

private:
    std::unique_ptr<btCollisionShape> MakeShape(Vec3 scale, bool movesFreely) const override;
    Vec3 Middle(bool movesFreely) const override;
    std::shared_ptr<const MeshData> _mesh;
    bool _convex = false;
};
