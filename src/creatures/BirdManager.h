#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Bird;

// Controls the gulls above the island. They circle around the host's player. From time to time one dives for food that
// lies on the ground, and flies away with it. Stands in the scene "Game".
class BirdManager : public Component {
    COMPONENT(BirdManager, Component)
public:
    static inline Static<Ref<BirdManager>> Instance;

    void AddFlyingBird(Bird* bird);
    void RemoveFlyingBird(Bird* bird);

    // The direction in which a bird without a target flies: ahead, in circles, back home when home is far away, and
    // away from cliffs. The result is level; its length says how urgent the direction is.
    struct Home {
        float height, radius, weight;
    };
    Vec3 GetFlyDirection(const Object& bird, const Home& home, bool isIdlingRight) const;

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void OnTick();
    void LookForFood();
    Vec3 GetFlyDirection(Bird& bird) const;
    void SimulateBird(Bird& bird) const;

    // ---- Speeds in metres a second; turning speeds are the share of the turn that is made in a second
    float _defaultFlySpeed = 12, _horizontalSpeed = 8, _verticalSpeed = 16;
    float _attackingFoodSpeed = 40, _attackingHorizontalSpeed = 10;
    float _closeToFoodDist = 1.5f, _closeToFoodSpeed = 15, _closeToFoodHorizontalSpeed = 25;
    float _catchFoodDist = 0.4f;
    float _acceleration = 15, _retardation = 15;
    float _minUpDirForFlap = 0.2f;
    // ---- Weights for choosing the direction
    float _homeRadius = 12;
    float _levelAvoidDistance = 3, _rayAngleOffset = 30;
    int _directionalLevelRays = 2; // on each side, in addition to the one straight ahead
    float _levelAvoidanceWeight = 1, _homeWeight = 1, _forwardWeight = 1, _idleWeight = 1,
          _verticalWeight = 0.5f;
    // ---- Habits
    int _ticksBetweenDiveChecks = 1000;
    Vec2 _timeBetweenAudioMinMax; // seconds

    std::vector<Ref<Bird>> _flyingBirds;
    size_t _curFlyingBird = 0, _curDiveCheckBird = 0; // the birds whose turn it is
    int _curDiveTick = 0;
};
