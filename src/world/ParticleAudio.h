#pragma once
#include "engine/scene/Component.h"

// Plays a sound where this object's particles hit something above the water.
class ParticleAudio : public Component {
    COMPONENT(ParticleAudio, Component)
protected:
    void OnStart() override;

private:
    void OnHit(Vec3 place, Vec3 velocity) const;

    std::string _clip;      // or the name of a row of variants
    float _volMulti = 0.1f; // multiplied by the square of the speed
    float _maxVol = 1;
};
