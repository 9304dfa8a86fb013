#pragma once
#include "engine/scene/Component.h"

struct dtCrowdAgent;
struct dtCrowdAgentParams;
struct NavGround;

// Lets its object walk over the ground of the current NavMesh, around corners and around other agents. When code moves
// the object elsewhere, the agent goes on from there.
class NavAgent : public Component {
    COMPONENT(NavAgent, Component)
public:
    // The agent has arrived when it is this near to its destination (m).
    void SetStoppingDistance(float distance) { _stoppingDistance = distance; }
    // Whether the agent turns to the direction in which it walks.
    void SetTurning(bool turning) { _turning = turning; }

    // Whether the agent stands on the NavMesh, so that it can walk.
    bool IsOnMesh() const { return _ground; }
    // Places the agent on the ground near a point; false when no ground is there.
    bool Warp(Vec3 near);

    // Lets the agent walk to the point, or as near to it as a way leads. False when no ground is near the point or
    // under the agent.
    bool SetDestination(Vec3 point);
    // A stopped agent keeps its destination, and goes on when it may.
    void SetStopped(bool stopped);
    bool HasArrived() const { return _arrived; }
    float RemainingDistance() const; // metres along the way; 0 without a destination
    Vec3 Velocity() const;
    bool CanReach(Vec3 point) const;

protected:
    void OnFrame() override;
    void OnDisable() override;

private:
    friend class NavMesh;
    dtCrowdAgentParams Settings();
    const dtCrowdAgent* Self() const;
    void FindWay();
    void Follow(float seconds);
    void Leave();

    float _radius = 0.3f, _height = 1.8f;
    float _speed = 3.5f, _acceleration = 8, _turnSpeed = 360;
    float _stoppingDistance = 0.1f;
    bool _turning = true;

    NavGround* _ground = nullptr; // the ground that the agent stands on
    int _index = -1;
    Vec3 _place; // where the agent has put its object; elsewhere, code has moved the object since
    Vec3 _destination;
    bool _hasDestination = false, _arrived = false, _stopped = false;
};
