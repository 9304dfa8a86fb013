#pragma once
#include "engine/scene/Component.h"

// Plays a sound where this object's particles hit something above the water.
class ParticleAudio : public Component {
    COMPONENT(ParticleAudio, Component)
protected:
    void OnStart() override;

private:
    void OnHit(Vec3 place, Vec3 velocity) const;

    std::string _clip; // followed by a number from 1 to _soundCount
    int _soundCount = 1;
    float _volMulti = 0.1f; // multiplied by the square of the speed
    float _maxVol = 1;
};
