#include "engine/physics/Collider.h"
#include "engine/core/Log.h"
#include "engine/media/MeshData.h"
#include "engine/physics/MeshShape.h"
#include "engine/physics/PhysicsState.h"
#include "engine/physics/ShapeMath.h"

// Only code sets meshes, not data files. These traits are needed so that copies of an object get its mesh too.
template<> struct ValueTraits<std::shared_ptr<const MeshData>> {
    static bool Read(std::shared_ptr<const MeshData>&, const Json& json, ReadContext& context) {
        return context.Report(json, "a mesh can't be given here");
    }
    static void Write(const std::shared_ptr<const MeshData>&, JsonWriter& writer) { writer.Null(); }
};

FIELDS(SurfaceGrip, friction)
FIELDS(Collider, _center, _trigger, _grip)
FIELDS(BoxCollider, _size)
FIELDS(SphereCollider, _radius)
FIELDS(CapsuleCollider, _radius, _height, _along)
FIELDS(MeshCollider, _mesh, _convex)

static constexpr float Thinnest = 1e-3f; // metres; Bullet can't handle flatter shapes

Collider::Collider() = default;
Collider::~Collider() = default;

void Collider::OnEnable() { _state = std::make_unique<ColliderState>(*this); }
void Collider::OnDisable() { _state = nullptr; }

void Collider::Reshape() {
    if (!_state) return;
    _state->needsShape = true;
    _state->MarkStale();
}

void Collider::SetTrigger(bool trigger) {
    if (trigger == _trigger) return;
    bool isRunning = _state != nullptr;
    _state = nullptr;
    _trigger = trigger;
    if (isRunning) _state = std::make_unique<ColliderState>(*this);
}

void Collider::SetGrip(const SurfaceGrip& grip) {
    if (grip == _grip) return;
    _grip = grip;
    Reshape();
}

void Collider::SetCenter(Vec3 center) {
    _center = center;
    if (_state) _state->MarkStale();
}

Body* Collider::AttachedBody() const {
    if (!_state) return nullptr;
    PhysicsState::Get().Sync();
    return _state->body ? &_state->body->body : nullptr;
}

Bounds Collider::GetBounds() const {
    Bounds bounds;
    if (!_state) return bounds;
    PhysicsState::Get().Sync();
    btVector3 min, max;
    _state->shape->getAabb(_state->WorldPose(), min, max);
    bounds.Add(FromBullet(min));
    bounds.Add(FromBullet(max));
    return bounds;
}

Vec3 Collider::ClosestPoint(Vec3 worldPoint) const {
    if (!_state) return worldPoint;
    PhysicsState::Get().Sync();
    btTransform pose = _state->WorldPose();
    return FromBullet(pose * ::ClosestPoint(*_state->shape, pose.invXform(ToBullet(worldPoint))));
}

// ---- Shapes

void BoxCollider::SetSize(Vec3 size) {
    _size = size;
    Reshape();
}

std::unique_ptr<btCollisionShape> BoxCollider::MakeShape(Vec3 scale, bool) const {
    btVector3 half = ToBullet(_size * scale * 0.5f).absolute();
    half.setMax({Thinnest, Thinnest, Thinnest});
    return std::make_unique<btBoxShape>(half);
}

void SphereCollider::SetRadius(float radius) {
    _radius = radius;
    Reshape();
}

std::unique_ptr<btCollisionShape> SphereCollider::MakeShape(Vec3 scale, bool) const {
    btVector3 size = ToBullet(scale).absolute();
    return std::make_unique<btSphereShape>(btMax(_radius * size[size.maxAxis()], Thinnest));
}

void CapsuleCollider::SetRadius(float radius) {
    _radius = radius;
    Reshape();
}

void CapsuleCollider::SetHeight(float height) {
    _height = height;
    Reshape();
}

std::unique_ptr<btCollisionShape> CapsuleCollider::MakeShape(Vec3 scale, bool) const {
    btVector3 size = ToBullet(scale).absolute();
    int along = static_cast<int>(_along);
    btScalar radius = btMax(_radius * btMax(size[(along + 1) % 3], size[(along + 2) % 3]), Thinnest);
    btScalar straight = btMax(_height * size[along] - 2 * radius, btScalar(0));
    if (_along == Axis::X) return std::make_unique<btCapsuleShapeX>(radius, straight);
    if (_along == Axis::Z) return std::make_unique<btCapsuleShapeZ>(radius, straight);
    return std::make_unique<btCapsuleShape>(radius, straight);
}

// ---- Meshes

void MeshCollider::SetMesh(std::shared_ptr<const MeshData> mesh) {
    _mesh = std::move(mesh);
    Reshape();
}

void MeshCollider::SetConvex(bool convex) {
    _convex = convex;
    Reshape();
}

std::shared_ptr<const void> MeshCollider::Prepare(const std::shared_ptr<const MeshData>& mesh) {
    return MeshShape::Prepare(mesh);
}

std::unique_ptr<btCollisionShape> MeshCollider::MakeShape(Vec3 scale, bool movesFreely) const {
    if (!_mesh || _mesh->indices.empty()) {
        LogWarning("The MeshCollider of \"{}\" has no mesh", object.Name());
        return std::make_unique<btSphereShape>(Thinnest);
    }
    if (_convex || movesFreely) return MakeHull(_mesh, ToBullet(scale));
    return std::make_unique<MeshShape>(_mesh, ToBullet(scale));
}

Vec3 MeshCollider::Middle(bool movesFreely) const {
    return Center() + (_mesh && (_convex || movesFreely) ? _mesh->GetBounds().Center() : Vec3::Zero);
}
