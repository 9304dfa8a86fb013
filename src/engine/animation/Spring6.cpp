#include "engine/animation/Spring6.h"

// The exact solution of offset'' = -spring * offset - damper * offset'. Adding up the forces of each frame would become
// unstable when spring or damper are large for the frame's length.
static void Swing(Vec3& offset, Vec3& velocity, Spring6::Drive drive, float seconds) {
    double spring = drive.spring, decay = drive.damper / 2.0, time = seconds;
    double difference = decay * decay - spring;
    double keep = std::exp(-decay * time), push = keep * time; // for a critically damped spring; the other cases follow
    if (std::abs(difference) > 1e-4 * spring) {
        double rate = std::sqrt(std::abs(difference));
        if (difference < 0) {
            push = keep * std::sin(rate * time) / rate;
            keep *= std::cos(rate * time);
        } else {
            double slow = std::exp((rate - decay) * time), fast = std::exp((-rate - decay) * time);
            push = (slow - fast) / (2 * rate);
            keep = (slow + fast) / 2;
        }
    }
    auto k = static_cast<float>(keep), p = static_cast<float>(push), d = static_cast<float>(decay);
    Vec3 start = offset;
    offset = start * k + (velocity + start * d) * p;
    velocity = velocity * k - (start * drive.spring + velocity * d) * p;
}

void Spring6::Advance(float seconds) {
    Vec3 offset = position - targetPosition;
    Swing(offset, velocity, move, seconds);
    position = targetPosition + offset;

    float degrees = 0;
    Vec3 axis;
    (rotation * targetRotation.Inverse()).ToAngleAxis(degrees, axis);
    Vec3 turned = axis * (DeltaAngle(0, degrees) * DegToRad);
    Swing(turned, angularVelocity, turn, seconds);
    rotation = Quat::AngleAxis(turned.Length() * RadToDeg, turned) * targetRotation;
}

void Spring6::Rest() {
    position = targetPosition;
    rotation = targetRotation;
    velocity = angularVelocity = {};
}
