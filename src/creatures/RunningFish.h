#pragma once
#include "creatures/Fish.h"

// Has legs, and uses them to get away from whoever is near.
class RunningFish : public Fish {
    COMPONENT(RunningFish, Fish)
protected:
    void OnStep() override;

    void UpdateMovement() override;
    void InitializeMovement() override; // another way to go
    std::string_view CurClip() const override { return _isGrounded ? "DripWalk" : "DripIdle"; }

private:
    // ---- Template
    float _runSpeed = 5, _rotSpeed = 5; // metres and radians a second
    float _maxRandomRot = 45;           // off the straight way, in degrees
    Vec2 _randomRotTime{0.5f, 1};       // seconds until it turns
    bool _chasePlayer = false;          // the player drives it straight ahead

    // ---- State
    Vec3 _targetDir;
    float _curRotTime = 0; // until then
};
