#pragma once
#include "engine/scene/Component.h"
#include <memory>

struct BodyState;

// Force and Impulse count the mass, Acceleration and VelocityChange don't. Force and Acceleration act for one step.
ENUM(ForceMode, Force, Acceleration, Impulse, VelocityChange)

// Lets its object fall, bump and tumble. All colliders on it and below it, up to the next body, move as one with it. No
// speed takes it through what it can't push away.
//
// Between a frame's start and its network ticks the object stands where physics has it. Frame hooks and the picture see
// an interpolated body between its last two steps; Position and Rotation still tell its true pose. Writing the pose of
// the object places the body there at once.
class Body : public Component {
    COMPONENT(Body, Component)
public:
    Body();
    ~Body() override;

    // ---- Place
    Vec3 Position() const;
    Quat Rotation() const;
    // Puts it elsewhere; it keeps its velocity, and is seen at the new place without a glide.
    void Teleport(Vec3 position, Quat rotation);
    // Carries it along with something that moves, also several times between two steps.
    void Shift(Vec3 by, Quat turn = Quat::Identity);
    // Kinematic bodies arrive there with the next step, push what is in the way and carry what stands on them. So does
    // writing the pose of their object, but then it is seen there at once.
    void MoveTo(Vec3 position, Quat rotation);

    // ---- Motion
    Vec3 Velocity() const;
    void SetVelocity(Vec3 velocity); // no effect on kinematic bodies, as all that follows
    Vec3 AngularVelocity() const;    // radians a second around the axis that it points along
    void SetAngularVelocity(Vec3 velocity);
    Vec3 VelocityAt(Vec3 worldPoint) const;

    // All take effect with the next step.
    void AddForce(Vec3 force, ForceMode mode = ForceMode::Force);
    void AddForceAt(Vec3 force, Vec3 worldPoint, ForceMode mode = ForceMode::Force);
    void AddTorque(Vec3 torque, ForceMode mode = ForceMode::Force);
    // Weakens evenly from the centre to nothing at the radius; pushes as if it came from `lift` metres below.
    void AddExplosionForce(float force, Vec3 center, float radius, float lift = 0,
                           ForceMode mode = ForceMode::Force);

    // ---- Rest
    // Until something touches it or its motion is changed. Bodies in calm fall asleep by themselves.
    void Sleep();
    void WakeUp();
    bool IsAsleep() const;
    // Half a second below this speed is calm; at 0 it never falls asleep by itself.
    float SleepSpeed() const { return _sleepSpeed; }
    void SetSleepSpeed(float speed);

    // ---- What it is like
    bool IsKinematic() const { return _kinematic; } // moved by code alone
    void SetKinematic(bool kinematic);
    float Mass() const { return _mass; }
    void SetMass(float kilograms);
    Vec3 WorldCenterOfMass() const;

    void SetGravity(bool gravity) { _gravity = gravity; }
    // The share of its speed that it loses each second; from 50 on a step leaves nothing, at 50 steps a second.
    float Damping() const { return _damping; }
    void SetDamping(float damping) { _damping = damping; }
    float AngularDamping() const { return _angularDamping; }
    void SetAngularDamping(float damping) { _angularDamping = damping; }
    float MaxSpeed() const { return _maxSpeed; } // 0: none
    void SetMaxSpeed(float speed) { _maxSpeed = speed; }
    void SetRotationFrozen(bool frozen); // no contact or force turns it
    void SetInterpolated(bool interpolated) { _interpolated = interpolated; }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct BodyState;

    float _mass = 1;
    bool _kinematic = false;
    bool _gravity = true;
    float _damping = 0, _angularDamping = 0.05f;
    float _maxSpeed = 0;
    float _sleepSpeed = 0.15f;
    bool _rotationFrozen = false, _interpolated = false;
    bool _ownCenter = false;           // counts _centerOfMass; else it lies where the colliders have theirs
    Vec3 _centerOfMass;                // in the object's space
    std::unique_ptr<BodyState> _state; // while it is running
};
