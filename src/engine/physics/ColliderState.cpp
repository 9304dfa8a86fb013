#include "engine/physics/PhysicsState.h"
#include "engine/scene/Layers.h"

ColliderState::ColliderState(Collider& collider) : collider(collider), id(++PhysicsState::Get().lastId) {
    place.setIdentity();
    inBody.setIdentity();
    object.setUserPointer(this);
    object.setCollisionFlags(btCollisionObject::CF_STATIC_OBJECT |
                             (collider.IsTrigger() ? btCollisionObject::CF_NO_CONTACT_RESPONSE : 0));
    object.forceActivationState(ISLAND_SLEEPING); // otherwise Bullet updates the collider in each step
    MoveWatcher::Watch(collider.object);
    MarkStale();
}

ColliderState::~ColliderState() {
    LeaveBody();
    LeaveWorld();
}

void ColliderState::MarkStale() {
    if (!std::exchange(_isStale, true)) PhysicsState::Get().staleColliders.push_back(&collider);
}

btTransform ColliderState::WorldPose() const {
    return IsSolidPart() ? body->rigid.getWorldTransform() * inBody : object.getWorldTransform();
}

// ---- Body

static BodyState* FindBody(const Object& object) {
    for (const Object* at = &object; at; at = at->Parent())
        if (Body* body = at->Get<Body>(); body && body->IsRunning()) return &BodyState::Of(*body);
    return nullptr;
}

void ColliderState::LeaveBody() {
    if (!body) return;
    std::erase(collider.IsTrigger() ? body->triggers : body->solids, this);
    if (!collider.IsTrigger()) body->MarkStale();
    body = nullptr;
    MarkStale();
}

void ColliderState::JoinBody(BodyState& owner) {
    LeaveWorld();
    body = &owner;
    (collider.IsTrigger() ? owner.triggers : owner.solids).push_back(this);
    if (!collider.IsTrigger()) owner.MarkStale();
}

void ColliderState::LeaveWorld() {
    if (!object.getBroadphaseHandle()) return;
    PhysicsState& state = PhysicsState::Get();
    if (!collider.IsTrigger()) state.WakeAround(object);
    state.world.removeCollisionObject(&object);
}

// ---- Shape and place

btTransform ColliderState::FindPlace() const {
    const Object& own = collider.object;
    if (!body) return ToBullet(Pose{own.ToWorld(collider.Middle(false)), own.Rotation().Normalized()});
    // From the local poses up to the body, since these don't change while the body moves.
    Vec3 position = collider.Middle(_shapeMovesFreely);
    Quat rotation;
    for (const Object* at = &own; at != &body->body.object; at = at->Parent()) {
        position = at->LocalPosition() + at->LocalRotation() * (position * at->LocalScale());
        rotation = at->LocalRotation() * rotation;
    }
    return ToBullet(Pose{position * body->body.object.Scale(), rotation.Normalized()});
}

bool ColliderState::UpdateShape() {
    Vec3 scale = collider.object.Scale();
    bool movesFreely = IsSolidPart() && !body->body.IsKinematic();
    if (shape && !needsShape && scale == _shapeScale && movesFreely == _shapeMovesFreely) return false;
    needsShape = false;
    _shapeScale = scale;
    _shapeMovesFreely = movesFreely;
    // Everything that uses the old shape must leave Bullet's world before the shape is destroyed.
    if (IsSolidPart()) body->MarkStale();
    LeaveWorld();
    shape = collider.MakeShape(scale, movesFreely);
    shape->setUserPointer(this);
    return true;
}

void ColliderState::Refresh() {
    if (BodyState* owner = FindBody(collider.object); owner != body) {
        LeaveBody();
        if (owner) JoinBody(*owner);
    }
    _isStale = false;
    bool reshaped = UpdateShape();
    btTransform found = FindPlace();
    bool moved = !(std::exchange(place, found) == found);
    if (!IsSolidPart()) return UpdateObject(moved);
    if (moved || reshaped) body->MarkStale();
    body->UpdateFilter();
}

void ColliderState::UpdateObject(bool moved) {
    PhysicsState& state = PhysicsState::Get();
    int layer = collider.object.Layer();
    uint32_t mask = Layers::CollidesWith(layer);
    if (!object.getBroadphaseHandle()) {
        object.setCollisionShape(shape.get());
        object.setFriction(std::sqrt(collider.Grip().friction)); // Bullet multiplies the values of both sides
        object.setWorldTransform(FindWorldPose());
        state.world.addCollisionObject(&object, static_cast<int>(1u << layer), static_cast<int>(mask));
        moved = true;
    }
    state.SetFilter(object, 1u << layer, mask);
    if (moved) Move();
}

btTransform ColliderState::FindWorldPose() const { return body ? ToBullet(body->pose) * place : place; }

void ColliderState::Move() {
    PhysicsState& state = PhysicsState::Get();
    if (!object.getBroadphaseHandle()) return;
    if (!collider.IsTrigger()) state.WakeAround(object);
    object.setWorldTransform(FindWorldPose());
    state.HasMoved(object);
    if (!collider.IsTrigger()) state.WakeAround(object);
}
