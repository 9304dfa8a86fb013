#pragma once
#include "engine/animation/Spring6.h"
#include "engine/scene/Component.h"

class Player;

// Shakes the owner's view and what he holds: each push throws it aside, and springs bring it back.
//     Player::LocalPlayer->ScreenShake()->ShakeAt(position, 1, 40);
class PlayerScreenShake : public Component {
    COMPONENT(PlayerScreenShake, Component)
public:
    // One push, into some direction if none is given, and so many weaker ones after it.
    void Shake(float force, int repetitions, Vec2 direction = {});
    // The farther away, the weaker: full within the first distance, nothing beyond the other.
    void ShakeAt(Vec3 position, int repetitions, float force, float minRange = 10, float maxRange = 100,
                 Vec2 direction = {});
    // On and on. Single pushes don't count meanwhile.
    void ConstantShake(bool enabled);

protected:
    void OnFrame() override;

private:
    void Push(Vec2 direction, float force);
    Routine Repeat(float force, int repetitions);

    // ---- Template
    Ref<Player> _player;
    float _metresASecond = 0.06f; // for each unit of force
    float _timeBetweenReps = 0.07f;
    float _constantShakeAmount = 18;

    Spring6 _spring{.move = {520, 14}};
    bool _isConstShaking = false;
};
