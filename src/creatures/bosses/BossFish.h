#pragma once
#include "creatures/AttackingFish.h"
#include "creatures/bosses/BossTumble.h"

// A fish to be fought on land. Turns to whom it goes for, and is seen to crouch before it leaps at him. A Boss flies into
// a rage when half of its health is gone; nothing hurts it then.
class BossFish : public AttackingFish {
    COMPONENT(BossFish, AttackingFish)
protected:
    void UpdateMovement() override;
    void InitializeMovement() override;
    std::string_view CurClip() const override;
    void DamageOnCollision(Player& player, Vec3 point) override;

    // ---- On the peer that simulates it
    virtual void Move();     // for one step, unless it rages
    virtual void Leap();     // after it has crouched
    virtual void OnRage() {} // it begins
    bool HasRaged() const { return _hasRaged; }
    bool IsRaging() const { return _isRaging; }

private:
    Routine Rage();
    void LeapAshore();
    bool IsCutOff() const;
    void LeapOff();
    void Crouch();
    ObserverCall<> ObserverCrouch{this, 4, &BossFish::Crouch};

    float _crouchTime = 0.6f;  // seconds
    std::string _crouchSound;  // with two variants
    float _onHitBackForce = 7; // metres a second
    BossTumble _rage{.Seconds = 3, .UpVel = 1, .AngVel = 25};

    bool _hasRaged = false, _isRaging = false;
    double _leapTime = -1, _restUntil = 0;
    double _crouchUntil = 0; // as it is seen
};
