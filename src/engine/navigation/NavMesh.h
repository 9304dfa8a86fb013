#pragma once
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"
#include <memory>
#include <optional>

struct NavGround;

// The ground on which agents walk: all places that are flat and have room enough, on things that don't move, in a box
// around the object. Another thread computes it; until that is done, agents don't find any way.
class NavMesh : public Component {
    COMPONENT(NavMesh, Component)
public:
    NavMesh();
    ~NavMesh() override;

    // The NavMesh in use, if any.
    static NavMesh* Current();

    // The size of the box.
    void SetSize(Vec3 size);
    void SetAgentSize(float radius, float height);
    // Call this after a change in the box. The old ground stays in use until the new one is ready.
    void Rebuild() { _isStale = true; }
    bool IsReady() const { return _ground != nullptr; }

    // The point of the ground that is nearest to `near`, if it isn't farther away than `distance`.
    std::optional<Vec3> FindPoint(Vec3 near, float distance) const;
    // The corners of the shortest way, including its ends; empty when no way leads to `to`.
    std::vector<Vec3> FindPath(Vec3 from, Vec3 to) const;

protected:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    friend class NavAgent;
    struct Work;
    void StartWork();
    void Use(std::unique_ptr<NavGround> ground);
    template<class Visit> void ForEachAgent(Visit visit) const;

    Vec3 _size{100, 40, 100};
    LayerMask _layers = LayerMask::All;
    float _agentRadius = 0.3f, _agentHeight = 1.8f;
    float _stepHeight = 0.4f;
    float _maxSlope = 45; // degrees

    bool _isStale = false;
    std::unique_ptr<Work> _work;
    std::unique_ptr<NavGround> _ground;
};
