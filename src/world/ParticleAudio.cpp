#include "world/ParticleAudio.h"
#include "audio/AudioManager.h"
#include "engine/graphics/ParticleSystem.h"
#include "world/WaterManager.h"

FIELDS(ParticleAudio, _clip, _volMulti, _maxVol)

void ParticleAudio::OnStart() {
    Get<ParticleSystem>()->OnHit.Add(this,
                                     [this](Object&, Vec3 place, Vec3 velocity) { OnHit(place, velocity); });
}

void ParticleAudio::OnHit(Vec3 place, Vec3 velocity) const {
    if (place.y <= WaterManager::WaterHeight()) return;
    AudioManager::PlayRandomClipAt(_clip, place, true, AudioDistance::VeryShort,
                                   std::min(_volMulti * velocity.SqrLength(), _maxVol));
}
