#include "GameFramework/SoundManager.h"
#include "GameFramework/Chance.h"
#include "GameFramework/UI/UIEventListener.h"
#include "engine/core/Log.h"
#include "engine/sound/AudioSource.h"

namespace GameFramework {

FIELDS(SoundConfig, soundId, audioClips, volume, volumeRandom, pitch, pitchRandom, spatialBlend)
FIELDS(SoundManager, soundConfigs)

SoundClip* SoundConfig::GetRandomClip() const {
    return audioClips.empty() ? nullptr : audioClips[Chance->Int(0, static_cast<int>(audioClips.size()))];
}

float SoundConfig::GetRandomVolume(float volumeMultiplier) const {
    return (volume + Chance->Float(-volumeRandom, volumeRandom)) * volumeMultiplier;
}

float SoundConfig::GetRandomPitch() const { return pitch + Chance->Float(-pitchRandom, pitchRandom); }

void SoundManager::OnAwake() {
    for (const SoundConfig& config : soundConfigs)
        if (!config.soundId.empty()) soundConfigDict[config.soundId] = config;
    soundEffectSource = Get<AudioSource>();
    UIEventListener::unifiedSoundClick = &PlayButtonClick;
}

const SoundConfig* SoundManager::Find(const std::string& soundId) {
    const auto& known = Instance()->soundConfigDict;
    auto found = known.find(soundId);
    if (found != known.end()) return &found->second;
    LogWarning("SoundManager: 未找到音效配置 {}", soundId);
    return nullptr;
}

void SoundManager::PlaySound2D(const std::string& soundId, float volumeMultiplier) {
    if (const SoundConfig* config = Find(soundId)) Instance()->Play(*config, volumeMultiplier);
}

void SoundManager::PlaySound3D(const std::string& soundId, Vec3 position, float volumeMultiplier) {
    Instance()->object.SetPosition(position);
    PlaySound2D(soundId, volumeMultiplier);
}

void SoundManager::Play(const SoundConfig& config, float volumeMultiplier) {
    SoundClip* clip = config.GetRandomClip();
    if (!clip || !soundEffectSource) return;
    AudioSource& source = *soundEffectSource;
    source.SetClip(clip);
    source.SetVolume(config.volume * volumeMultiplier);
    source.SetPitch(config.pitch);
    source.SetSpatialBlend(config.spatialBlend);
    source.Play();
}

void SoundManager::AddSoundConfig(const std::string& soundId, SoundConfig config) {
    Instance()->soundConfigDict[soundId] = std::move(config);
}

void SoundManager::RemoveSoundConfig(const std::string& soundId) {
    Instance()->soundConfigDict.erase(soundId);
}

} // namespace GameFramework
