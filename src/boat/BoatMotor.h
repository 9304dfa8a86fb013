#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

class AudioSource;

// A boat's motor. It turns with the rudder, needs a moment to start, and makes a sound. A boat has one object for each
// level and shows the one that is fitted.
class BoatMotor : public Component {
    COMPONENT(BoatMotor, Component)
public:
    Object* Propeller() const { return _propeller; } // the boat is pushed here
    Vec3 Thrust() const;                             // at full throttle
    bool IsInWater() const;
    bool IsReadyForThrottle() const { return _isReady; }

    // Starts or stops the motor. `silently` leaves out the sound, for a boat that is just being shown.
    void Toggle(bool on, bool silently = false);
    // Called in each frame. Turns the rudder, from -1 to 1, and shows and plays how hard the motor works.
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
    // By the throttle, from 0 to 1.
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
