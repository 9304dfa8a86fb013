#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"

class IK;
class Spidercrab;

// Walks the spider crab: every second leg stands while the others step to where the body will be. Off the ground they
// hang below it. Worked out from what is seen of the crab, on every peer.
class CrabLegs : public Component {
    COMPONENT(CrabLegs, Component)
public:
    static constexpr int LateOrder = 30; // before the legs reach for their feet

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    struct Leg {
        Ref<IK> ik;
        int group = 0;
        Vec3 offset; // of the foot at rest, in the crab's space
        Vec3 foot, from, to;
        float step = 1; // how far it is in one; 1 stands
    };

    void AddLeg(const std::string& bone, int group);
    Vec3 Foothold(const Leg& leg) const;
    void StartSteps();
    void Step(Leg& leg);
    void Hang(Leg& leg) const;
    void PlayStep(const Leg& leg) const;

    // ---- Template; metres and seconds
    float _minStepDist = 0.25f;
    float _maxLegLength = 2.9f; // from its rest; a foot farther away is put down anew at once
    float _walkStepSpeed = 3.5f, _stepSpeedPerVel = 0.9f;
    Curve _walkStepHeightCurve{{{0, 0}, {0.5f, 0.45f}, {1, 0}}};
    Vec3 _airOffset{0.6f, -0.25f, 0.6f}; // share of the rest sideways and ahead, and how far down
    float _airFollowSpeed = 10;

    // ---- State
    Ref<Spidercrab> _spiderCrab;
    std::vector<Leg> _legs;
    Vec3 _velocity;
    bool _isHanging = false;
};
