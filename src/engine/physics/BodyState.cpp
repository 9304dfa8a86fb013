#include "engine/core/Log.h"
#include "engine/math/Math.h"
#include "engine/physics/JointSolver.h"
#include "engine/physics/Physics.h"
#include "engine/physics/PhysicsState.h"
#include "engine/scene/Time.h"

// Bullet turns a body by at most this angle in a step, however fast it turns; AfterStep makes up for that.
static constexpr float MostTurnInStep = Pi / 4;
// The steepest slope on which a ball stays (as height for each metre). Without rolling friction balls would roll for
// ever.
static constexpr float RollingFriction = 0.15f;
// How fast a calm body may turn, in radians a second for each metre a second of its sleep speed. Small bodies may turn
// faster.
static constexpr float CalmTurning = 2.5f, MostCalmTurning = 10;
// Slim bodies on a slope would tip from one corner to another for ever. So a body that hasn't left a spot of this size
// (m) for some steps loses a share of its spin in each step, and counts as calm after some more.
static constexpr float SpotSize = 0.02f, SpinLostOnSpot = 0.2f;
static constexpr int StepsToBrake = 75, StepsToRest = 125;

BodyState::BodyState(Body& body) : body(body), rigid(0, nullptr, nullptr), pose(PoseOf(body.object)) {
    previous = _told = _shown = pose;
    _center.setIdentity();
    rigid.setUserPointer(this);
    rigid.setFlags(rigid.getFlags() | BT_DISABLE_WORLD_GRAVITY); // our own gravity depends on the damping
    MoveWatcher::Watch(body.object);
    PhysicsState& state = PhysicsState::Get();
    state.bodies.push_back(this);
    FindDepth();
    for (Collider* collider : body.object.AllInChildren<Collider>(false))
        if (collider->IsRunning()) ColliderState::Of(*collider).MarkStale();
    MarkStale();
}

BodyState::~BodyState() {
    PhysicsState& state = PhysicsState::Get();
    for (size_t i = state.joints.size(); i-- > 0;)
        if (&state.joints[i]->own == this || state.joints[i]->other == this)
            state.joints[i]->joint.LoseBody();
    LeaveWorld();
    for (auto* parts : {&solids, &triggers})
        while (!parts->empty()) parts->back()->LeaveBody();
    std::erase(state.bodies, this);
}

void BodyState::MarkStale() {
    if (std::exchange(_isStale, true)) return;
    LeaveWorld();
    rigid.setCollisionShape(nullptr); // the colliders may free their shapes before Rebuild
    PhysicsState::Get().staleBodies.push_back(&body);
}

void BodyState::LeaveWorld() {
    if (!rigid.isInWorld()) return;
    PhysicsState& state = PhysicsState::Get();
    state.WakeAround(rigid);
    state.world.removeRigidBody(&rigid);
}

void BodyState::FindDepth() {
    int found = 0;
    for (const Object* above = body.object.Parent(); above; above = above->Parent()) found++;
    if (found == depth) return;
    depth = found;
    PhysicsState::Get().bodiesAreUnsorted = true;
}

// ---- Poses

btTransform BodyState::ObjectPose() const { return rigid.getWorldTransform() * _center.inverse(); }

void BodyState::TakePose() {
    FindDepth();
    Pose now = PoseOf(body.object);
    if (now == _shown) return;
    // Code that only turns an interpolated body doesn't mean to move it to the place where it is shown.
    bool turnsOnly = now.position == _shown.position, movesOnly = now.rotation == _shown.rotation;
    Pose last = previous;
    Place({turnsOnly ? pose.position : now.position, movesOnly ? pose.rotation : now.rotation}, false);
    if (turnsOnly) previous.position = last.position;
    if (movesOnly) previous.rotation = last.rotation;
    _told = _shown = now;
    body.WakeUp();
}

void BodyState::Place(const Pose& next, bool isJump) {
    if (!next.position.IsFinite() || !(Dot(next.rotation, next.rotation) > 0.5f))
        return LogError("The body of \"{}\" was given a pose that is none", body.object.Name());
    PhysicsState& state = PhysicsState::Get();
    if (isJump || !body._kinematic) state.WakeAround(rigid);
    pose = previous = {next.position, next.rotation.Normalized()};
    target.reset();
    rigid.setWorldTransform(ToBullet(pose) * _center);
    // Bullet takes the velocity of a kinematic body from its way between two steps.
    if (isJump || !body._kinematic) rigid.setInterpolationWorldTransform(rigid.getWorldTransform());
    rigid.updateInertiaTensor();
    if (rigid.isInWorld()) state.HasMoved(rigid);
    for (ColliderState* trigger : triggers) trigger->Move();
}

void BodyState::Shift(Vec3 by, Quat turn) {
    auto shifted = [&](const Pose& from) {
        return Pose{from.position + by, (turn * from.rotation).Normalized()};
    };
    Pose last = shifted(previous), seen = shifted(_shown);
    bool asleep = body.IsAsleep();
    Place(shifted(pose), true);
    if (asleep && !body._kinematic) rigid.forceActivationState(ISLAND_SLEEPING); // the move has woken it
    previous = last;
    MoveWatcher::Ignore ignore;
    SetObject(seen);
}

Pose BodyState::Shown(float fraction) const {
    if (fraction >= 1 || !body._interpolated || !MovedInLastStep()) return pose;
    return LerpUnclamped(previous, pose, fraction);
}

void BodyState::Show(float fraction) {
    Pose wanted = Shown(fraction);
    // A parent that moves takes the object along; a body stays where it is.
    if (wanted != _told || PoseOf(body.object) != _shown) SetObject(wanted);
}

void BodyState::SetObject(const Pose& wanted) {
    _told = wanted;
    body.object.SetPose(wanted.position, wanted.rotation);
    _shown = PoseOf(body.object);
    for (auto* parts : {&solids, &triggers}) // MoveWatcher only reports changes of poses that were read
        for (ColliderState* part : *parts) part->collider.object.Matrix();
}

// ---- Steps

btVector3 BodyState::Limited(const btVector3& velocity) const {
    btScalar speed = velocity.length();
    return body._maxSpeed > 0 && speed > body._maxSpeed ? velocity * (body._maxSpeed / speed) : velocity;
}

void BodyState::BeforeStep(float length) {
    _before = rigid.getWorldTransform();
    if (body._kinematic) return MoveKinematic();
    _moves = rigid.isActive();
    if (!_moves) return;
    PhysicsState::Get().MarkRestless(rigid);
    float keep = std::max(0.0f, 1 - body._damping * length),
          keepSpin = std::max(0.0f, 1 - body._angularDamping * length);
    bool wasWoken = _stepsOnSpot >= StepsToRest && rigid.getActivationState() == ACTIVE_TAG;
    if (wasWoken) _stepsOnSpot = 0;
    if (_stepsOnSpot >= StepsToBrake) keepSpin *= 1 - SpinLostOnSpot;
    rigid.setLinearVelocity(Limited((rigid.getLinearVelocity() + push) * keep));
    rigid.setAngularVelocity((rigid.getAngularVelocity() + spin) * keepSpin * rigid.getAngularFactor());
    push = spin = {0, 0, 0};
    if (!body.Velocity().IsFinite() || !body.AngularVelocity().IsFinite()) {
        LogError("The body of \"{}\" was given a speed that is none", body.object.Name());
        rigid.setLinearVelocity({0, 0, 0});
        rigid.setAngularVelocity({0, 0, 0});
    }
    btVector3 gravity(0, body._gravity ? -Physics::Gravity * keep : 0, 0);
    if (gravity != rigid.getGravity()) rigid.setGravity(gravity);
    _velocityBefore = rigid.getLinearVelocity();
    _spinBefore = rigid.getAngularVelocity();
}

void BodyState::MoveKinematic() {
    if (target) rigid.setWorldTransform(ToBullet(*target) * _center);
    bool moves = !(rigid.getWorldTransform() == rigid.getInterpolationWorldTransform());
    // The body stays awake for one step more, in which its velocity becomes 0 again.
    rigid.forceActivationState(moves || _moves ? ACTIVE_TAG : ISLAND_SLEEPING);
    if (moves) PhysicsState::Get().HasMoved(rigid);
    _moves = moves;
}

void BodyState::AfterStep(float length) {
    if (!_moves && (body._kinematic || !rigid.isActive())) return;
    _movedStep = Time::Step();
    if (body._interpolated) PhysicsState::Get().isInterpolating = true;
    previous = pose;
    if (body._kinematic) {
        if (target) pose = *target;
        target.reset();
    } else {
        rigid.setLinearVelocity(Limited(rigid.getLinearVelocity()));
        btVector3 turn = rigid.getAngularVelocity() * length;
        btScalar angle = turn.length();
        if (angle > MostTurnInStep) {
            btQuaternion whole = btQuaternion(turn / angle, angle) * _before.getRotation();
            rigid.getWorldTransform().setRotation(whole.normalized());
            rigid.setInterpolationWorldTransform(rigid.getWorldTransform());
        }
        StopAtObstacles();
        btTransform object = ObjectPose();
        pose = {FromBullet(object.getOrigin()), FromBullet(object.getRotation())};
        RestOnTheSpot();
    }
    for (ColliderState* trigger : triggers) trigger->Move();
}

void BodyState::RestOnTheSpot() {
    if (Distance(pose.position, _spot) > SpotSize || body._sleepSpeed <= 0) {
        _spot = pose.position;
        _stepsOnSpot = 0;
    } else if (++_stepsOnSpot >= StepsToRest && rigid.isActive()) {
        rigid.setActivationState(
            WANTS_DEACTIVATION); // it falls asleep when all bodies that it touches are calm
    }
}

// Bullet looks for contacts where a body is, not on its way there. So this stops fast bodies before their middle gets
// through a wall or the ground; a body that is stuck in the front is pushed out again.
void BodyState::StopAtObstacles() {
    btVector3 from = _before.getOrigin(), way = rigid.getWorldTransform().getOrigin() - from;
    btScalar length = way.length();
    if (solids.empty() || length < _thickness / 8) return;
    btScalar distance = FindObstacle(*this, from, from + way);
    if (distance < 0) return;
    // The gap is so small that the body touches the obstacle, even with a thin part. Else it would hang in the air.
    btScalar gap = _thickness / 8;
    rigid.getWorldTransform().setOrigin(from + way * (btMax(distance - gap, btScalar(0)) / length));
    rigid.setInterpolationWorldTransform(rigid.getWorldTransform());
}

bool BodyState::MovedInLastStep() const { return _movedStep == Time::Step(); }

Vec3 BodyState::VelocityBefore(const btVector3& point) const {
    btVector3 arm = point - _before.getOrigin();
    if (body._kinematic) return FromBullet(rigid.getVelocityInLocalPoint(arm));
    return FromBullet(_velocityBefore + _spinBefore.cross(arm));
}

// ---- Shape and mass

void BodyState::ChangeKind() {
    rigid.setLinearVelocity({0, 0, 0});
    rigid.setAngularVelocity({0, 0, 0});
    push = spin = {0, 0, 0};
    target.reset();
    for (ColliderState* part : solids)
        part->MarkStale(); // some have another shape on a body that moves freely
    MarkStale();
}

static btScalar RoughVolume(const btCollisionShape& shape) {
    btVector3 min, max;
    shape.getAabb(btTransform::getIdentity(), min, max);
    btVector3 size = max - min;
    return btMax(size.x() * size.y() * size.z(), btScalar(1e-9f));
}

// If a body has a single collider, its shape is used directly, which is faster. Its middle is the centre of mass then.
void BodyState::BuildShape(btVector3& inertia) {
    if (solids.size() == 1 && !body._ownCenter) {
        _center = solids[0]->place;
        solids[0]->inBody.setIdentity();
        rigid.setCollisionShape(solids[0]->shape.get());
        _compound = nullptr;
        if (!body._kinematic) solids[0]->shape->calculateLocalInertia(body._mass, inertia);
        return;
    }
    auto parts = std::make_unique<btCompoundShape>(true, static_cast<int>(solids.size()));
    std::vector<btScalar> masses;
    btScalar volume = 0;
    for (const ColliderState* part : solids) {
        parts->addChildShape(part->place, part->shape.get());
        masses.push_back(RoughVolume(*part->shape));
        volume += masses.back();
    }
    for (btScalar& mass : masses) mass *= body._mass / volume;
    _center.setIdentity();
    inertia = btVector3(1, 1, 1) * body._mass;
    if (!body._kinematic && !solids.empty())
        parts->calculatePrincipalAxisTransform(masses.data(), _center, inertia);
    if (body._ownCenter) _center.setOrigin(ToBullet(body._centerOfMass * body.object.Scale()));
    for (int i = 0; i < parts->getNumChildShapes(); i++) {
        solids[i]->inBody = _center.inverse() * solids[i]->place;
        parts->updateChildTransform(i, solids[i]->inBody, false);
    }
    parts->recalculateLocalAabb();
    rigid.setCollisionShape(parts.get());
    _compound = std::move(parts);
}

static bool IsRound(const btCollisionShape& shape) {
    return shape.getShapeType() == SPHERE_SHAPE_PROXYTYPE || shape.getShapeType() == CAPSULE_SHAPE_PROXYTYPE;
}

void BodyState::Rebuild() {
    if (!std::exchange(_isStale, false)) return;
    btVector3 inertia(0, 0, 0);
    BuildShape(inertia);
    rigid.setMassProps(body._kinematic ? 0 : body._mass, body._kinematic ? btVector3(0, 0, 0) : inertia);
    rigid.setCollisionFlags(body._kinematic ? btCollisionObject::CF_KINEMATIC_OBJECT : 0);
    rigid.setAngularFactor(body._rotationFrozen ? 0 : 1);
    UpdateCalm();
    const SurfaceGrip grip = solids.empty() ? SurfaceGrip() : solids[0]->collider.Grip();
    rigid.setFriction(std::sqrt(grip.friction)); // Bullet multiplies the values of both sides
    btVector3 min, max;
    rigid.getCollisionShape()->getAabb(btTransform::getIdentity(), min, max);
    _thickness = (max - min)[(max - min).minAxis()];
    rigid.setRollingFriction(IsRound(*rigid.getCollisionShape()) ? RollingFriction * _thickness / 2 : 0);
    rigid.setWorldTransform(ToBullet(pose) * _center);
    rigid.setInterpolationWorldTransform(rigid.getWorldTransform());
    rigid.updateInertiaTensor();
    PhysicsState::Get().world.addRigidBody(&rigid, 0, 0);
    UpdateFilter();
    rigid.forceActivationState(ACTIVE_TAG);
    rigid.setDeactivationTime(0);
}

void BodyState::UpdateCalm() {
    if (!rigid.getCollisionShape()) return; // Rebuild will call this again
    btVector3 middle;
    btScalar radius;
    rigid.getCollisionShape()->getBoundingSphere(middle, radius);
    float turning =
        btClamped(1 / btMax(radius, SIMD_EPSILON), btScalar(CalmTurning), btScalar(MostCalmTurning));
    rigid.setSleepingThresholds(body._sleepSpeed, body._sleepSpeed * turning);
}

void BodyState::UpdateFilter() {
    if (_isStale) return;
    uint32_t group = 0, mask = 0;
    for (const ColliderState* part : solids) {
        int layer = part->collider.object.Layer();
        group |= 1u << layer;
        mask |= Layers::CollidesWith(layer);
    }
    PhysicsState::Get().SetFilter(rigid, group, mask);
}
