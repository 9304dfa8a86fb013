#include "boat/BoatWake.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "engine/sound/AudioSource.h"
#include "world/WaterManager.h"

FIELDS(BoatWake, _waterIdleSource, _waterMovingSource, _waterIdleVolume, _waterMovingVolume,
       _waterIdleVolumeByVelocity, _waterMovingVolumeByVelocity, _particlesWhenUnderwater,
       _particlesWhenPropellerInWater, _motorParticles, _minVelForSplashParticles)

static constexpr float VolumeChangeSpeed = 5; // how fast the volume changes, a second
static constexpr float EarshotOfWater = 0.15f;
static constexpr float AboveWater = 0.05f; // metres; foam must not sink into ripples

static void ToggleSpray(ParticleSystem& spray, bool on) {
    if (on != spray.IsMaking()) on ? spray.Play() : spray.Stop();
}

void BoatWake::OnCreate() {
    for (const Ref<ParticleSystem>& spray : _particlesWhenUnderwater)
        _keel.push_back(spray->object.LocalPosition());
}

void BoatWake::CutWater(bool isFast) {
    for (size_t i = 0; i < _keel.size(); i++) {
        ParticleSystem& spray = *_particlesWhenUnderwater[i];
        Vec3 place = object.ToWorld(_keel[i]);
        ToggleSpray(spray, isFast && WaterManager::IsUnderWater(place));
        place.y = WaterManager::GetWaterHeight(place) + AboveWater;
        spray.object.SetPosition(place);
    }
}

void BoatWake::Show(float speed, bool churns, bool pushesAhead, float loudness) {
    auto fade = [&](AudioSource& source, float volume) {
        bool isNear = source.object.Position().y < WaterManager::WaterHeight() + EarshotOfWater;
        source.SetVolume(
            Lerp(source.Volume(), isNear ? volume * loudness : 0, VolumeChangeSpeed * Time::Delta()));
    };
    fade(*_waterIdleSource, _waterIdleVolumeByVelocity(speed) * _waterIdleVolume);
    fade(*_waterMovingSource, _waterMovingVolumeByVelocity(speed) * _waterMovingVolume);

    bool isFast = speed >= _minVelForSplashParticles;
    CutWater(isFast);
    for (const Ref<ParticleSystem>& spray : _particlesWhenPropellerInWater)
        ToggleSpray(*spray, isFast && churns);
    for (const Ref<ParticleSystem>& spray : _motorParticles)
        ToggleSpray(*spray, isFast && churns && pushesAhead);
}
