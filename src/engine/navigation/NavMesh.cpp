/*
 * Keeps the walkable ground up to date and drives the agents on it. A change only marks the ground
 * as stale; OnFrame then starts the work on another thread, picks up the result a fixed number of
 * frames later, updates the crowd and lets each agent follow it. The enabled components form a
 * list, of which the last is the current one.
 */
#include "engine/navigation/NavMesh.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/navigation/NavAgent.h"
#include "engine/navigation/NavGround.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Time.h"
#include <future>

// Frames from the start of the work on new ground until it is used. That is normally enough time for the work, and
// makes each run of a script the same.
static constexpr int FramesToBuild = 30;

FIELDS(NavMesh, _size, _layers, _agentRadius, _agentHeight, _stepHeight, _maxSlope)

static Static<std::vector<Ref<NavMesh>>> running;

struct NavMesh::Work {
    std::future<std::unique_ptr<NavGround>> result;
    int frames = FramesToBuild;
};

NavMesh::NavMesh() = default;
NavMesh::~NavMesh() = default;

NavMesh* NavMesh::Current() { return running->empty() ? nullptr : running->back().Get(); }

void NavMesh::SetSize(Vec3 size) {
    _size = size;
    Rebuild();
}

void NavMesh::SetAgentSize(float radius, float height) {
    _agentRadius = radius;
    _agentHeight = height;
    Rebuild();
}

void NavMesh::OnEnable() {
    running->push_back(this);
    Rebuild();
}

void NavMesh::OnDisable() {
    std::erase(*running, this);
    Use(nullptr);
    // A future from std::async waits for its thread when it is destroyed, so this can block until
    // the work is done.
    _work = nullptr;
}

void NavMesh::OnFrame() {
    // The flag is cleared before the work starts and left alone during it, so a change in the
    // meantime leads to another build afterwards.
    if (!_work && std::exchange(_isStale, false)) StartWork();
    if (_work && --_work->frames <= 0) {
        // Waits here if the thread needs longer than the frames allowed.
        Use(_work->result.get());
        _work = nullptr;
        if (!_ground) LogWarning("The NavMesh of \"{}\" has found no ground to walk on", object.Name());
    }
    if (!_ground || Time::Delta() <= 0) return;
    _ground->crowd->update(Time::Delta(), nullptr);
    ForEachAgent([](NavAgent& agent) { agent.Follow(Time::Delta()); });
}

void NavMesh::StartWork() {
    Bounds box;
    box.Add(object.Position() - _size / 2);
    box.Add(object.Position() + _size / 2);
    _work = std::make_unique<Work>();
    // The surfaces are collected on this thread, before the other one starts, which works on
    // copies and doesn't touch the scene.
    _work->result = std::async(std::launch::async, &NavGround::Build, Physics::StillSurfaces(box, _layers),
                               NavSettings{box, _agentRadius, _agentHeight, _stepHeight, _maxSlope});
}

void NavMesh::Use(std::unique_ptr<NavGround> ground) {
    // Must come before the exchange, because agents point into the old ground and its crowd.
    ForEachAgent([](NavAgent& agent) { agent.Leave(); }); // agents join the new ground by themselves
    _ground = std::move(ground);
}

template<class Visit> void NavMesh::ForEachAgent(Visit visit) const {
    // The count is that of all slots, used or not, hence the test for active ones.
    for (int i = 0; _ground && i < _ground->crowd->getAgentCount(); i++)
        if (const dtCrowdAgent* agent = _ground->crowd->getAgent(i); agent->active)
            visit(*static_cast<NavAgent*>(agent->params.userData));
}

// ---- Questions

std::optional<Vec3> NavMesh::FindPoint(Vec3 near, float distance) const {
    Vec3 point;
    if (!_ground || !_ground->FindPoint(near, distance, point)) return std::nullopt;
    return point;
}

std::vector<Vec3> NavMesh::FindPath(Vec3 from, Vec3 to) const {
    return _ground ? _ground->FindPath(from, to) : std::vector<Vec3>();
}
