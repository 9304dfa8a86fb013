#pragma once
#include "GameFramework/MonoSingleton.h"
#include <map>

class AudioSource;
class SoundClip;

namespace GameFramework {

// A sound of the table, in one or more variants.
struct SoundConfig {
    RECORD(SoundConfig)
    std::string soundId; // an entry without it is ignored
    std::vector<SoundClip*> audioClips;
    float volume = 0.5f, volumeRandom = 0.1f; // volumeRandom: how far GetRandomVolume may be from `volume`
    float pitch = 1, pitchRandom = 0.1f;
    float spatialBlend = 0; // 0: sounds the same everywhere; 1: comes from its place

    SoundClip* GetRandomClip() const; // none if there are no clips
    float GetRandomVolume(float volumeMultiplier = 1) const;
    float GetRandomPitch() const;
};

// Plays short sounds of screens, which all screens have in common, by their names in the table Core/ScreenSounds:
//     SoundManager::PlaySound2D("paper");
// Only one is heard at a time. All other sounds are played by AudioManager.
class SoundManager : public MonoSingleton<SoundManager> {
    COMPONENT(SoundManager, MonoSingleton)
public:
    static void PlaySound2D(const std::string& soundId, float volumeMultiplier = 1);
    static void PlaySound3D(const std::string& soundId, Vec3 position, float volumeMultiplier = 1);

    static void PlayButtonClick() { PlaySound2D("btn_click"); }
    static void PlayConfirm() { PlaySound2D("confirm"); }
    static void PlayCancel() { PlaySound2D("cancel"); }
    static void PlayError() { PlaySound2D("error"); }
    static void PlaySuccess() { PlaySound2D("success"); }

    // Replaces the sound if there is one of that name.
    static void AddSoundConfig(const std::string& soundId, SoundConfig config);
    static void RemoveSoundConfig(const std::string& soundId);

protected:
    void OnAwake() override;

private:
    static const SoundConfig* Find(const std::string& soundId); // warns if there is none
    void Play(const SoundConfig& config, float volumeMultiplier);

    std::vector<SoundConfig> soundConfigs; // of the data file
    std::map<std::string, SoundConfig> soundConfigDict;
    Ref<AudioSource> soundEffectSource;
};

} // namespace GameFramework
