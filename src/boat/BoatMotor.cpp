#include "boat/BoatMotor.h"
#include "audio/AudioManager.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "engine/sound/AudioSource.h"
#include "world/WaterManager.h"

FIELDS(BoatMotor, _force, _maxRotation, _toRotate, _propeller, _visualPropellers, _propellerVisualSpeed,
       _motorStartDelay, _motorStartSoundName, _motorStopSoundName, _motorSound, _motorIdleSound,
       _boatStartStopSoundVolume, _motorSoundVolume, _boatIdleSoundVolume, _motorSoundVolumeByThrottle,
       _motorSoundPitchByThrottle, _motorIdleSoundVolumeByThrottle, _motorIdleSoundPitchByThrottle,
       _motorSoundPitchInAirMulti, _motorSoundPitchMultiChangeSpeed)

Vec3 BoatMotor::Thrust() const { return _propeller->Forward() * _force; }
bool BoatMotor::IsInWater() const { return WaterManager::IsUnderWater(_propeller->Position()); }

void BoatMotor::Toggle(bool on, bool silently) {
    _starting.Stop();
    _isReady = false;
    PlayLoops(false);
    if (!silently)
        AudioManager::PlayClipAt(on ? _motorStartSoundName : _motorStopSoundName, object.Position(), false,
                                 AudioDistance::Medium, _boatStartStopSoundVolume);
    if (on) _starting = Start();
}

void BoatMotor::OnDisable() {
    _isReady = false;
    PlayLoops(false);
}

Routine BoatMotor::Start() {
    co_await Seconds{_motorStartDelay};
    _isReady = true;
    PlayLoops(true);
}

void BoatMotor::PlayLoops(bool play) {
    for (const Ref<AudioSource>& loop : {_motorSound, _motorIdleSound}) play ? loop->Play() : loop->Stop();
}

void BoatMotor::Work(float steer, float throttle) {
    _toRotate->SetLocalRotation(Quat::Euler(0, -steer * _maxRotation, 0));
    Quat spin = Quat::AngleAxis(throttle * _propellerVisualSpeed * Time::Delta(), Vec3::Forward);
    for (const Ref<Object>& propeller : _visualPropellers)
        propeller->SetLocalRotation(propeller->LocalRotation() * spin);

    float effort = std::abs(throttle);
    _pitchMulti = MoveTowards(_pitchMulti, IsInWater() ? 1 : _motorSoundPitchInAirMulti,
                              _motorSoundPitchMultiChangeSpeed * Time::Delta());
    _motorSound->SetVolume(_motorSoundVolumeByThrottle(effort) * _motorSoundVolume * _loudness);
    _motorSound->SetPitch(_motorSoundPitchByThrottle(effort) * _pitchMulti);
    _motorIdleSound->SetVolume(_motorIdleSoundVolumeByThrottle(effort) * _boatIdleSoundVolume * _loudness);
    _motorIdleSound->SetPitch(_motorIdleSoundPitchByThrottle(effort));
}
