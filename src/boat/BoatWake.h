#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"

class AudioSource;
class ParticleSystem;

// The effects of a boat on the sea. While the boat lies still, waves splash against it; the faster it moves, the louder
// it gets, and the more foam and spray there is.
class BoatWake : public Component {
    COMPONENT(BoatWake, Component)
public:
    // Called in each frame. `churns`: there is a driver, and the propeller is in the water; `pushesAhead`: the throttle
    // is forward.
    void Show(float speed, bool churns, bool pushesAhead, float loudness = 1);

protected:
    void OnCreate() override;

private:
    void CutWater(bool isFast);

    // ---- Template
    Ref<AudioSource> _waterIdleSource, _waterMovingSource;
    float _waterIdleVolume = 1, _waterMovingVolume = 1;
    // By the speed.
    Curve _waterIdleVolumeByVelocity = Curve::Linear(0, 1, 10, 0),
          _waterMovingVolumeByVelocity = Curve::Linear(0, 0, 10, 1);
    // Each stands at the hull's bottom, and plays on the surface while that is under water.
    std::vector<Ref<ParticleSystem>> _particlesWhenUnderwater;
    std::vector<Ref<ParticleSystem>> _particlesWhenPropellerInWater,
        _motorParticles; // while the propeller turns in the water and pushes forward
    float _minVelForSplashParticles = 3;

    std::vector<Vec3> _keel; // where _particlesWhenUnderwater stand
};
