#pragma once
#include "engine/scene/Component.h"

struct dtCrowdAgent;
struct dtCrowdAgentParams;
struct NavGround;

// Walks its object over the ground of the current NavMesh, around corners and around other agents. Placing the object
// elsewhere places the agent there.
class NavAgent : public Component {
    COMPONENT(NavAgent, Component)
public:
    void SetSize(float radius, float height);
    void SetSpeed(float speed, float acceleration, float degreesPerSecond);
    // Counts as having arrived from this distance on.
    void SetStoppingDistance(float distance) { _stoppingDistance = distance; }
    // Whether it faces where it walks.
    void SetTurning(bool turning) { _turning = turning; }

    // Has ground under its feet, and can walk.
    bool IsOnMesh() const { return _ground; }
    // To the ground near a point; false when there is none.
    bool Warp(Vec3 near);

    // Goes as near as it can get. False when no ground is near that point, or under its feet.
    bool SetDestination(Vec3 point);
    // Keeps the destination for when it may go on.
    void SetStopped(bool stopped);
    bool HasArrived() const { return _arrived; }
    float RemainingDistance() const; // along its way; 0 without a destination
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

    NavGround* _ground = nullptr; // that it walks on, as one of its crowd
    int _index = -1;
    Vec3 _place; // where it left its object
    Vec3 _destination;
    bool _hasDestination = false, _arrived = false, _stopped = false;
};
