#pragma once
#include "engine/math/Quat.h"
#include "engine/scene/Component.h"
#include <span>

class Player;

// Moves a player's mouth: it chews food, and opens with the loudness of the player's voice, also on the dead body.
class PlayerMouth : public Component {
    COMPONENT(PlayerMouth, Component)
public:
    // A piece of the voice, as it is being played.
    void SetSamples(std::span<const float> samples);
    Object& Jaw() const; // of the dead body while the player is dead

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    float Speaking();
    float Chewing();

    // ---- Template
    Ref<Player> _player;
    Ref<Object> _mouthLower;
    std::vector<Ref<Object>> _lips;
    float _mouthMoveMaxDegrees = 24, _mouthMoveSpeed = 22;
    float _bitesAMeal = 6;
    float _minVol = 0.4f; // quieter sounds don't open the mouth
    float _minDelayToChangeMouth = 0.08f, _rmsDiffToChangeMouth = 0.02f;

    // ---- State
    Quat _origMouthRot;
    float _curOpening = 0; // of the mouth, 0 to 1
    Vec3 _curSize;         // of the lips
    float _curVol = 0, _prevRms = 0;
    float _width = 1; // of the lips; each syllable has another one
    double _timeOfChangeMouth = 0;
    bool _changeMouth = false;
};
