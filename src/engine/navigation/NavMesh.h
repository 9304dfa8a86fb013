#pragma once
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"
#include <memory>
#include <optional>

struct NavGround;

// The ground that agents walk on: what is flat and roomy enough of everything that stands still in a box around its
// object. It is found beside the running game; until then, and without it, nobody finds a way.
class NavMesh : public Component {
    COMPONENT(NavMesh, Component)
public:
    NavMesh();
    ~NavMesh() override;

    // The one in use, if any.
    static NavMesh* Current();

    // How large the box is, and who walks on the ground.
    void SetSize(Vec3 size);
    void SetAgentSize(float radius, float height);
    // After the world in the box has changed. The old ground stays in use meanwhile.
    void Rebuild() { _isStale = true; }
    bool IsReady() const { return _ground != nullptr; }

    // The nearest point of the ground that isn't farther away than that.
    std::optional<Vec3> FindPoint(Vec3 near, float distance) const;
    // The shortest way with both its ends; empty when none leads all the way.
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
