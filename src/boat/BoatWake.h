#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"

class AudioSource;
class ParticleSystem;

// What a boat does to the sea, to be seen and heard: waves pat it while it lies still, and the faster it is, the louder
// it cuts through them and the more foam and spray it throws.
class BoatWake : public Component {
    COMPONENT(BoatWake, Component)
public:
    // Once a frame. The propeller churns the water while a driver has it there, and throws it up while it pushes ahead.
    void Show(float speed, bool churns, bool pushesAhead, float loudness = 1);

private:
    // ---- Template
    Ref<AudioSource> _waterIdleSource, _waterMovingSource;
    float _waterIdleVolume = 1, _waterMovingVolume = 1;
    // By the speed.
    Curve _waterIdleVolumeByVelocity = Curve::Linear(0, 1, 10, 0),
          _waterMovingVolumeByVelocity = Curve::Linear(0, 0, 10, 1);
    std::vector<Ref<ParticleSystem>> _particlesWhenUnderwater; // each while it is in the water itself
    std::vector<Ref<ParticleSystem>> _particlesWhenPropellerInWater,
        _motorParticles; // while that churns, and pushes
    float _minVelForSplashParticles = 3;
};
