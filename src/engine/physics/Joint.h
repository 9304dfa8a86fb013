#pragma once
#include "engine/scene/Component.h"
#include <memory>

class Body;
class JointSolver;

// Ties the body of its object to another one, or to a place in the world as long as it was connected to none. Both then
// pass through each other. A joint takes hold when both bodies are running, and lets go for good when the other one is
// destroyed.
class Joint : public Component {
    COMPONENT(Joint, Component)
public:
    Joint();
    ~Joint() override;

    Body* ConnectedBody() const;
    // They are joined the way they stand at this moment.
    void Connect(Body* other);
    // The points that belong together, each in the space of its object. The other one is where this one is when the
    // joint takes hold, unless it is set.
    void SetAnchor(Vec3 anchor);
    void SetConnectedAnchor(Vec3 anchor);
    // How far each side gives way to this joint alone: at 0.5 like something of twice the mass.
    void SetMassScales(float own, float connected);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void WakeUp();

    std::unique_ptr<JointSolver> _solver; // while it holds

private:
    friend class JointSolver;
    friend struct BodyState;
    friend struct PhysicsState;

    // Tells the solver for each step what the joint wants.
    virtual void Prepare(JointSolver& solver) = 0;
    // False as long as it has to wait.
    bool TryToHold();
    void Release();
    void LoseBody();

    Ref<Body> _connected;
    Vec3 _anchor, _connectedAnchor;
    bool _ownConnectedAnchor = false; // counts _connectedAnchor
    float _massScale = 1, _connectedMassScale = 1;
    Quat _turn; // against the other side, as they were joined
};

// As if glued.
class FixedJoint : public Joint {
    COMPONENT(FixedJoint, Joint)
private:
    void Prepare(JointSolver& solver) override;
};

// Turns about one axis, in degrees from how the two were joined.
class HingeJoint : public Joint {
    COMPONENT(HingeJoint, Joint)
public:
    void SetAxis(Vec3 axis); // in the object's space
    float Angle() const;
    // Runs at a speed, in degrees a second.
    void SetMotor(bool on, float speed);
    // Pulls towards an angle.
    void SetSpring(bool on, float angle);
    void SetLimits(float min, float max);

private:
    void Prepare(JointSolver& solver) override;

    Vec3 _axis = Vec3::Right;
    bool _motor = false;
    float _motorSpeed = 0, _motorTorque = 1000;
    bool _motorBrakes = true; // else it lets the hinge run faster
    bool _spring = false;
    float _springAngle = 0, _stiffness = 10,
          _springDamping = 1; // newton metres for each radian, and radian a second
    bool _limited = false;
    float _minAngle = 0, _maxAngle = 0;
};

// A line: loose up to its length, an elastic pull beyond.
class SpringJoint : public Joint {
    COMPONENT(SpringJoint, Joint)
public:
    float MaxDistance() const { return _maxDistance; }
    void SetMaxDistance(float distance);
    // With which it pulled at its own body in the last step.
    Vec3 Force() const;

private:
    void Prepare(JointSolver& solver) override;

    float _maxDistance = 1;
    float _stiffness = 100, _damping = 10; // newtons for each metre, and metre a second
};
