#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"

class IK;
class Spidercrab;

// Moves the spider crab's legs: every second leg stands while the others step ahead of the body. While the crab is in
// the air, the legs hang down. Each peer works this out from the crab's visible movement.
class CrabLegs : public Component {
    COMPONENT(CrabLegs, Component)
public:
    static constexpr int LateOrder = 30; // before IK moves the legs

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    struct Leg {
        Ref<IK> ik;
        int group = 0;
        Vec3 offset; // the foot's place at rest, in the crab's space
        Vec3 foot, from, to;
        float step = 1; // progress of the step; 1 when the foot stands
    };

    void AddLeg(const std::string& bone, int group);
    Vec3 Foothold(const Leg& leg) const;
    void StartSteps();
    void Step(Leg& leg);
    void Hang(Leg& leg) const;
    void PlayStep(const Leg& leg) const;

    // ---- Template; metres and seconds
    float _minStepDist = 0.25f;
    float _maxLegLength = 2.9f; // from the foot's place at rest; a foot farther away is moved at once
    float _walkStepSpeed = 3.5f, _stepSpeedPerVel = 0.9f;
    Curve _walkStepHeightCurve{{{0, 0}, {0.5f, 0.45f}, {1, 0}}};
    Vec3 _airOffset{0.5f, -0.25f, 1}; // x and z: share of the foot's distance at rest; y: metres
    float _airFollowSpeed = 14;
    float _landingSequenceUngroundedTime = 3; // after this time in the air, the landing is heard

    // ---- State
    Ref<Spidercrab> _spiderCrab;
    std::vector<Leg> _legs;
    Vec3 _velocity;
    bool _isHanging = false;
    float _secondsHanging = 0;
};
