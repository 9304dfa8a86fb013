#pragma once
#include "engine/math/Bounds.h"
#include "engine/physics/SurfaceGrip.h"
#include "engine/scene/Component.h"
#include <memory>

class Body;
class btCollisionShape;
struct ColliderState;
struct MeshData;

// A shape that other colliders bump into. A trigger lets them through, and only reports them. A collider is part of the
// nearest Body on its object or above it; without one, it stands still. Everything about it can change at any time, its
// scale, layer and parent too.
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
    // The box around the collider in the world; empty while the collider isn't running.
    Bounds GetBounds() const;
    // The nearest point of the collider; `worldPoint` itself if that lies inside.
    Vec3 ClosestPoint(Vec3 worldPoint) const;

protected:
    void OnEnable() override;
    void OnDisable() override;
    // Call this after a change of anything that MakeShape reads.
    void Reshape();

private:
    friend struct ColliderState;
    // Makes the shape around its middle. If it moves freely, it must be a solid volume.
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

// The triangles of a mesh. Other colliders only bump into their fronts. If the collider is convex, or on a body that
// moves freely, it is a solid volume around all points instead.
class MeshCollider : public Collider {
    COMPONENT(MeshCollider, Collider)
public:
    const std::shared_ptr<const MeshData>& Mesh() const { return _mesh; }
    void SetMesh(std::shared_ptr<const MeshData> mesh);
    void SetConvex(bool convex);

    // The first collider of a large mesh takes long to make. Another thread can do most of that work ahead with this
    // function. What it prepares is kept as long as the result.
    static std::shared_ptr<const void> Prepare(const std::shared_ptr<const MeshData>& mesh);

private:
    std::unique_ptr<btCollisionShape> MakeShape(Vec3 scale, bool movesFreely) const override;
    Vec3 Middle(bool movesFreely) const override;
    std::shared_ptr<const MeshData> _mesh;
    bool _convex = false;
};
