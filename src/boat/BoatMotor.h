#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

class AudioSource;

// A boat's motor: turns with the rudder, takes a moment to start, and is heard at work. Boats carry one for each level
// and show the one they have.
class BoatMotor : public Component {
    COMPONENT(BoatMotor, Component)
public:
    Object* Propeller() const { return _propeller; } // pushes forward
    Vec3 Thrust() const;                             // at full throttle
    bool IsInWater() const;
    bool IsReadyForThrottle() const { return _isReady; }

    // It is heard starting and stopping unless that happens behind a curtain.
    void Toggle(bool on, bool silently = false);
    // Turns the rudder, -1 to 1, and shows and sounds how hard it works. Once a frame.
    void Work(float steer, float throttle);
    void SetLoudness(float loudness) { _loudness = loudness; }

protected:
    void OnDisable() override;

private:
    Routine Start();
    void PlayLoops(bool play);

    // ---- Template
    float _force = 2000; // newtons at full throttle
    float _maxRotation = 35;
    Ref<Object> _toRotate, _propeller;
    std::vector<Ref<Object>> _visualPropellers;
    float _propellerVisualSpeed = 1500; // degrees a second at full throttle
    float _motorStartDelay = 1;
    std::string _motorStartSoundName, _motorStopSoundName;
    Ref<AudioSource> _motorSound, _motorIdleSound;
    float _boatStartStopSoundVolume = 1, _motorSoundVolume = 1, _boatIdleSoundVolume = 1;
    // By the throttle, 0 to 1.
    Curve _motorSoundVolumeByThrottle = Curve::Linear(0, 0, 1, 1),
          _motorSoundPitchByThrottle = Curve::Linear(0, 0, 1, 1),
          _motorIdleSoundVolumeByThrottle = Curve::Linear(0, 1, 1, 0),
          _motorIdleSoundPitchByThrottle = Curve::Constant(1);
    float _motorSoundPitchInAirMulti = 1.5f, _motorSoundPitchMultiChangeSpeed = 2;

    // ---- State
    bool _isReady = false;
    Routine _starting;
    float _pitchMulti = 1, _loudness = 1;
};
