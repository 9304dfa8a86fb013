/*
 * Moves an object over the navigation ground by means of Detour's crowd. OnFrame joins the ground
 * through Warp as long as the agent has none; from then on NavMesh updates the crowd and calls
 * Follow, which copies the simulated position to the object. _index only means something while
 * _ground is set, and Leave must run before that ground is destroyed. FindWay translates the
 * destination and the stopped and arrived flags into a request to the crowd, so it has to follow
 * each change of them.
 */
#include "engine/navigation/NavAgent.h"
#include "engine/math/Math.h"
#include "engine/navigation/NavGround.h"
#include "engine/navigation/NavMesh.h"

static constexpr float NearGround = 2;  // metres that an agent or its destination may be away from the ground
static constexpr float Standing = 0.1f; // an agent that is slower (m/s) doesn't turn

FIELDS(NavAgent, _radius, _height, _speed, _acceleration, _turnSpeed, _stoppingDistance, _turning)

dtCrowdAgentParams NavAgent::Settings() {
    dtCrowdAgentParams settings{};
    settings.radius = _radius;
    settings.height = _height;
    settings.maxSpeed = _speed;
    settings.maxAcceleration = _acceleration;
    // Both ranges grow with the agent: a radius of 0.3 m gives 3.6 m for neighbours and walls, and
    // 9 m for shortening the path.
    settings.collisionQueryRange = _radius * 12;
    settings.pathOptimizationRange = _radius * 30;
    settings.separationWeight = 2;
    settings.updateFlags = DT_CROWD_ANTICIPATE_TURNS | DT_CROWD_OBSTACLE_AVOIDANCE | DT_CROWD_SEPARATION |
                           DT_CROWD_OPTIMIZE_VIS | DT_CROWD_OPTIMIZE_TOPO;
    // The way back from the crowd's agent to this component, which NavMesh::ForEachAgent uses.
    settings.userData = this;
    return settings;
}

// ---- Place

void NavAgent::OnFrame() {
    if (!_ground) Warp(object.Position());
}

void NavAgent::OnDisable() { Leave(); }

void NavAgent::Leave() {
    if (_ground) _ground->crowd->removeAgent(_index);
    _ground = nullptr;
}

bool NavAgent::Warp(Vec3 near) {
    // Leaving comes first, so a Warp that fails leaves the agent without ground, and OnFrame tries
    // again.
    Leave();
    const NavMesh* mesh = NavMesh::Current();
    Vec3 point;
    if (!IsRunning() || !mesh || !mesh->IsReady() || !mesh->_ground->FindPoint(near, NearGround, point))
        return false;
    dtCrowdAgentParams settings = Settings();
    _index = mesh->_ground->crowd->addAgent(&point.x, &settings);
    // Negative when the crowd has no free slot.
    if (_index < 0) return false;
    _ground = mesh->_ground.get();
    object.SetPosition(point);
    // Read back from the object, because Follow compares exactly, and any rounding in the object
    // would look like a move by other code.
    _place = object.Position();
    FindWay();
    return true;
}

// ---- Way

bool NavAgent::SetDestination(Vec3 point) {
    _arrived = false;
    // Without ground under the agent the destination is refused, not remembered for later.
    _hasDestination = _ground && _ground->FindPoint(point, NearGround, _destination);
    FindWay();
    return _hasDestination;
}

void NavAgent::SetStopped(bool stopped) {
    if (stopped == _stopped) return;
    _stopped = stopped;
    FindWay();
}

void NavAgent::FindWay() {
    if (!_ground) return;
    Vec3 point;
    // Looked up anew each time, since a polygon reference is only valid in the mesh that it came
    // from.
    dtPolyRef polygon = _ground->FindPoint(_destination, NearGround, point);
    if (_hasDestination && !_stopped && !_arrived && polygon)
        _ground->crowd->requestMoveTarget(_index, polygon, &point.x);
    else
        _ground->crowd->resetMoveTarget(_index);
}

const dtCrowdAgent* NavAgent::Self() const { return _ground ? _ground->crowd->getAgent(_index) : nullptr; }

float NavAgent::RemainingDistance() const {
    const dtCrowdAgent* self = Self();
    if (!self || !_hasDestination) return 0;
    Vec3 at = object.Position();
    // The crowd knows no corners yet, so the straight line has to do.
    if (self->ncorners == 0) return Distance(at, _destination);
    float length = 0;
    for (int i = 0; i < self->ncorners; i++) {
        const float* corner = &self->cornerVerts[i * 3];
        Vec3 next{corner[0], corner[1], corner[2]};
        length += Distance(at, next);
        at = next;
    }
    // The crowd keeps only the next few corners. If the last one isn't the end, the rest is
    // estimated as a straight line: corners after 3 m and 4 m more, then 10 m to the destination,
    // make 17 m.
    bool isWhole = self->cornerFlags[self->ncorners - 1] & DT_STRAIGHTPATH_END;
    return isWhole ? length : length + Distance(at, _destination);
}

Vec3 NavAgent::Velocity() const {
    const dtCrowdAgent* self = Self();
    return self ? Vec3{self->vel[0], self->vel[1], self->vel[2]} : Vec3::Zero;
}

bool NavAgent::CanReach(Vec3 point) const {
    return _ground && !_ground->FindPath(object.Position(), point).empty();
}

void NavAgent::Follow(float seconds) {
    // Other code has moved the object. The agent rejoins at the new place instead of pulling the
    // object back.
    if (object.Position() != _place) {
        Warp(object.Position());
        return;
    }
    const dtCrowdAgent& self = *Self();
    object.SetPosition({self.npos[0], self.npos[1], self.npos[2]});
    _place = object.Position();
    Vec3 way = Flat(Velocity());
    if (_turning && way.Length() > Standing)
        object.SetRotation(RotateTowards(object.Rotation(), Quat::Look(way), _turnSpeed * seconds));
    // Until the crowd has found the way, its corners may be missing or belong to an earlier
    // target, and the distance would prove nothing.
    bool knowsWay = self.targetState == DT_CROWDAGENT_TARGET_VALID;
    if (!_hasDestination || _arrived || !knowsWay || RemainingDistance() > _stoppingDistance) return;
    _arrived = true;
    // With _arrived set, this takes the target away from the crowd, so the agent comes to rest.
    FindWay();
}
