#pragma once
#include "creatures/Fish.h"

// A fish with legs that runs away from players who are near.
class RunningFish : public Fish {
    COMPONENT(RunningFish, Fish)
protected:
    void OnStep() override;

    void UpdateMovement() override;
    void InitializeMovement() override; // chooses a new direction
    std::string_view CurClip() const override { return _isGrounded ? "DripWalk" : "DripIdle"; }

private:
    // ---- Template
    float _runSpeed = 5, _rotSpeed = 5; // metres and radians a second
    float _maxRandomRot = 45;           // degrees to either side of the straight way
    Vec2 _randomRotTime{0.5f, 1};       // seconds until the fish changes its direction
    bool _chasePlayer = false;          // the fish runs straight away from the player all the time

    // ---- State
    Vec3 _targetDir;
    float _curRotTime = 0; // seconds until the next change of direction
};
