#pragma once
#include "engine/scene/Component.h"
#include <memory>

class Body;
class JointSolver;

// Ties the body of its object to another body, or to a place in the world if it was never connected to one. Joined
// bodies pass through each other. A joint begins to hold when both bodies are running, and ends for good when the other
// body is destroyed.
class Joint : public Component {
    COMPONENT(Joint, Component)
public:
    Joint();
    ~Joint() override;

    // Joins the two bodies in their present poses.
    void Connect(Body* other);
    // The two points that the joint holds together, each in the space of its object. If only the own anchor is set, the
    // other one is at the same place when the joint begins to hold.
    void SetAnchor(Vec3 anchor);
    void SetConnectedAnchor(Vec3 anchor);
    // How easily this joint moves each side: at 0.5, it moves the side like a body of twice the mass.
    void SetMassScales(float own, float connected);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void WakeUp();

    std::unique_ptr<JointSolver> _solver; // null while the joint doesn't hold

private:
    friend class JointSolver;
    friend struct BodyState;
    friend struct PhysicsState;

    // Called before each step, to tell the solver what the joint wants.
    virtual void Prepare(JointSolver& solver) = 0;
    // False if the joint still has to wait for a body.
    bool TryToHold();
    void Release();
    void LoseBody();

    Ref<Body> _connected;
    Vec3 _anchor, _connectedAnchor;
    bool _ownConnectedAnchor = false; // whether _connectedAnchor was set
    float _massScale = 1, _connectedMassScale = 1;
    Quat _turn; // rotation relative to the other side when they were joined
};

// Holds both bodies together as if they were glued.
class FixedJoint : public Joint {
    COMPONENT(FixedJoint, Joint)
private:
    void Prepare(JointSolver& solver) override;
};

// Lets the bodies turn about one axis. Angles are degrees, 0 at the pose in which the two were joined.
class HingeJoint : public Joint {
    COMPONENT(HingeJoint, Joint)
public:
    void SetAxis(Vec3 axis); // in the object's space
    float Angle() const;
    // The motor turns the hinge, in degrees a second.
    void SetMotor(bool on, float speed);
    void SetLimits(float min, float max);

private:
    void Prepare(JointSolver& solver) override;

    Vec3 _axis = Vec3::Right;
    bool _motor = false;
    float _motorSpeed = 0, _motorTorque = 1000;
    bool _limited = false;
    float _minAngle = 0, _maxAngle = 0;
};

// An elastic line: it pulls the bodies together when they are farther apart than its length.
class SpringJoint : public Joint {
    COMPONENT(SpringJoint, Joint)
public:
    void SetMaxDistance(float distance);
    // The force on the own body in the last step.
    Vec3 Force() const;

private:
    void Prepare(JointSolver& solver) override;

    float _maxDistance = 1;
    float _stiffness = 100, _damping = 10; // newtons for each metre, and metre a second
};
