#pragma once
#include "engine/scene/Component.h"

// Plays a sound where particles of this object hit something, except in the sea.
class ParticleAudio : public Component {
    COMPONENT(ParticleAudio, Component)
protected:
    void OnStart() override;

private:
    void OnHit(Vec3 place, Vec3 velocity) const;

    std::string _clip; // a number from 1 to _soundCount follows it
    int _soundCount = 1;
    float _volMulti = 0.1f; // by the square of their speed
    float _maxVol = 1;
};
