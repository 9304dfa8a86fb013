#pragma once
#include "engine/animation/Spring6.h"
#include "engine/scene/Component.h"

class Player;

// Shakes the owner's view and the held item: each push throws them aside, and springs bring them back.
//     Player::LocalPlayer->ScreenShake()->ShakeAt(position, 1, 1000);
class PlayerScreenShake : public Component {
    COMPONENT(PlayerScreenShake, Component)
public:
    // One push and `repetitions` weaker ones after it; in a random direction if none is given.
    void Shake(float force, int repetitions, Vec2 direction = {});
    // Weaker with the distance: full force up to `minRange`, none beyond `maxRange`.
    void ShakeAt(Vec3 position, int repetitions, float force, float minRange = 10, float maxRange = 100,
                 Vec2 direction = {});
    // Shakes without end. Single pushes have no effect meanwhile.
    void ConstantShake(bool enabled);

protected:
    void OnFrame() override;

private:
    void Push(Vec2 direction, float force);
    Routine Repeat(float force, int repetitions);

    // ---- Template
    Ref<Player> _player;
    float _metresASecond = 0.0024f; // speed of a push for each unit of force
    float _timeBetweenReps = 0.07f;
    float _constantShakeAmount = 450;

    Spring6 _spring{.move = {520, 14}};
    bool _isConstShaking = false;
};
