#include "audio/AudioManager.h"
#include "GameFramework/Chance.h"
#include "GameFramework/ListExtension.h"
#include "GameFramework/Setter.h"
#include "audio/Audible.h"
#include "audio/SettingsPreset.h"
#include "engine/core/Log.h"
#include "engine/math/Math.h"
#include "engine/scene/Template.h"
#include "engine/scene/Tween.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/Mixer.h"
#include "engine/sound/SoundClip.h"

FIELDS(AudioManager, _settings, _worldSource, _globalVariedSourcesAmount, _worldSourcesAmount,
       _variedWorldSourcesAmount, _volume, _outputLevel, _veryShortMinMax, _shortMinMax, _mediumMinMax,
       _longMinMax, _veryShortPriority, _shortPriority, _mediumPriority, _longPriority, _fxGroup,
       _fxBypassMuteGroup, _muteCurve)

static constexpr float Silence = -80; // decibels
static constexpr float PitchStep = 0.025f;
static constexpr float EffectsBackTime = 3, MusicBackTime = 5;
static constexpr size_t RmsBlock = 16;

static float ToDecibels(float factor) { return 20 * std::log10(std::clamp(factor, 0.0001f, 1.0f)); }

// "KnifeHit_0" for KnifeHit_012: the number has no zero in front.
static std::string_view WithoutNumber(std::string_view name) {
    size_t letters = name.find_last_not_of("0123456789") + 1;
    return name.substr(0, std::min(name.find_first_not_of('0', letters), name.size()));
}

// ---- Sources

void AudioManager::OnCreate() {
    Setter::SetSingleInstance(_instance, this);
    Mixer::SetLevel("Output", _outputLevel);
    for (SoundClip* clip : _settings->ClipsInPath()) {
        if (!_realClips.emplace(clip->Name(), clip).second)
            LogError("{}: another sound has that name; rename one of them", clip->Path());
        _variants[std::string(WithoutNumber(clip->Name()))].clips.push_back(clip);
    }
    _globalSource = AddGlobalSource(_fxGroup);
    _globalSourceBypassMute = AddGlobalSource(_fxBypassMuteGroup);
    for (int i = 0; i < _globalVariedSourcesAmount; i++)
        _globalVariedSources.push_back(AddGlobalSource(_fxGroup));
    AddWorldSources(_worldSources, _worldSourcesAmount);
    AddWorldSources(_worldVariedSources, _variedWorldSourcesAmount);
    for (Pool* pool : {&_globalVariedSources, &_worldVariedSources}) {
        float step = -2;
        for (const Ref<AudioSource>& source : *pool) source->SetPitch(1 + step++ * PitchStep);
        ListExtension::Shuffle(*pool);
    }
}

AudioSource* AudioManager::AddGlobalSource(SoundGroup group) {
    auto* source = object.Add<AudioSource>();
    source->SetGroup(group);
    source->SetPriority(0);
    return source;
}

void AudioManager::AddWorldSources(Pool& pool, int count) {
    for (int i = 0; i < count; i++)
        pool.push_back(Instantiate(&_worldSource->object, &object)->Get<AudioSource>());
}

// ---- Playing

AudioSource* AudioManager::ChooseSource(const Play& play) {
    static constexpr float AtOrigin = 1e-10f;
    if (play.position.SqrLength() < AtOrigin) {
        if (play.variation) return _globalVariedSources.Next();
        return play.bypassMute ? _globalSourceBypassMute : _globalSource;
    }
    AudioSource* source = (play.variation ? _worldVariedSources : _worldSources).Next();
    Vec2 range = GetMinMaxDistance(play.distance);
    source->SetDistances(range.x, range.y);
    source->SetPriority(GetPriority(play.distance));
    source->object.SetPosition(play.position);
    return source;
}

void AudioManager::PlayClip(std::string_view clip, SoundClip* (*find)(std::string_view), const Play& play) {
    if (!_instance) return LogInfo("No AudioManager in scene");
    AudioManager& self = **_instance;
    if (clip.empty() || self._recentClips.TryGet(clip)) return;
    SoundClip* sound = find(clip);
    if (sound)
        self.ChooseSource(play)->PlayOneShot(sound, self._volume * play.volume.value_or(sound->Volume()));
    else
        LogWarning("Missing clip: {}", clip);
    float minDelay = play.minDelay.value_or(sound ? sound->Pause() : 0);
    if (minDelay != 0) self._recentClips.Set(std::string(clip), true, minDelay);
}

void AudioManager::PlayClipAt(std::string_view clip, Vec3 position, bool variation, AudioDistance distance,
                              std::optional<float> volume, std::optional<float> minDelay) {
    if (HearsWorld) PlayClip(clip, GetClip, {position, variation, distance, volume, minDelay});
}

void AudioManager::PlayRandomClipAt(std::string_view clip, Vec3 position, bool variation,
                                    AudioDistance distance, std::optional<float> volume,
                                    std::optional<float> minDelay) {
    if (HearsWorld) PlayClip(clip, GetRandomClip, {position, variation, distance, volume, minDelay});
}

void AudioManager::PlayPlayerClip(std::string_view clip, const Audible* player, bool variation,
                                  AudioDistance distance, std::optional<float> volume,
                                  std::optional<float> minDelay) {
    if (player) PlayClipAt(clip, player->SoundPlace(), variation, distance, volume, minDelay);
}

void AudioManager::PlayRandomPlayerClip(std::string_view clip, const Audible* player, bool variation,
                                        AudioDistance distance, std::optional<float> volume,
                                        std::optional<float> minDelay) {
    if (player) PlayRandomClipAt(clip, player->SoundPlace(), variation, distance, volume, minDelay);
}

void AudioManager::PlayGlobalClip(std::string_view clip, bool variation, std::optional<float> volume,
                                  std::optional<float> minDelay, bool bypassMute) {
    PlayClip(clip, GetClip, {{}, variation, AudioDistance::Long, volume, minDelay, bypassMute});
}

void AudioManager::PlayRandomGlobalClip(std::string_view clip, bool variation, std::optional<float> volume,
                                        std::optional<float> minDelay) {
    PlayClip(clip, GetRandomClip, {{}, variation, AudioDistance::Medium, volume, minDelay});
}

// ---- Looking up

SoundClip* AudioManager::GetClip(std::string_view clipName) {
    if (!_instance) return nullptr;
    auto found = _instance->_realClips.find(clipName);
    return found == _instance->_realClips.end() ? nullptr : found->second;
}

SoundClip* AudioManager::GetRandomClip(std::string_view clipName) {
    if (!_instance) return nullptr;
    auto found = _instance->_variants.find(clipName);
    if (found == _instance->_variants.end()) return GetClip(clipName);
    auto& [clips, last] = found->second;
    auto count = static_cast<int>(clips.size());
    if (count > 1) last = (last + static_cast<size_t>(Chance->Int(1, count))) % clips.size();
    return clips[last];
}

Vec2 AudioManager::GetMinMaxDistance(AudioDistance distance) {
    if (!_instance) return {15, 50};
    switch (distance) {
    case AudioDistance::VeryShort:
        return _instance->_veryShortMinMax;
    case AudioDistance::Short:
        return _instance->_shortMinMax;
    case AudioDistance::Medium:
        return _instance->_mediumMinMax;
    case AudioDistance::Long:
        return _instance->_longMinMax;
    }
    return {};
}

int AudioManager::GetPriority(AudioDistance distance) {
    if (!_instance) return 128;
    switch (distance) {
    case AudioDistance::VeryShort:
        return _instance->_veryShortPriority;
    case AudioDistance::Short:
        return _instance->_shortPriority;
    case AudioDistance::Long:
        return _instance->_longPriority;
    default:
        return _instance->_mediumPriority;
    }
}

// ---- Volume

void AudioManager::SetVolume(float to, VolumeType type) {
    if (!_instance) return;
    float level = ToDecibels(to);
    switch (type) {
    case VolumeType::Master:
        return Mixer::SetLevel("Master", level);
    case VolumeType::Music:
        _instance->_musicLevel = level;
        return Mixer::SetLevel("Music", level);
    case VolumeType::Proxy:
        return Mixer::SetLevel("Proxy", level);
    case VolumeType::Gain:
        MicrophoneGain = to;
        return;
    case VolumeType::FX:
        Mixer::SetLevel("FX", level);
        Mixer::SetLevel("FXBypassMute", level);
    }
}

void AudioManager::MuteTemporarily() {
    if (!_instance) return;
    // Fades to the volume that the player has chosen, even if the player changes it during the fade.
    auto fadeIn = [](const char* group, float seconds, float (*chosen)()) {
        Mixer::SetLevel(group, Silence);
        Tween::Value(&_instance->object, 0, 1, seconds, [group, chosen](float t) {
            Mixer::SetLevel(group, Lerp(Silence, chosen(), t));
        }).Along(_instance->_muteCurve);
    };
    Tween::Cancel(&_instance->object);
    fadeIn("FX", EffectsBackTime, [] { return Mixer::Level("FXBypassMute"); });
    fadeIn("Music", MusicBackTime, []() -> float { return _musicLevel; });
}

float AudioManager::GetRms(std::span<const float> samples) {
    float sum = 0;
    for (float sample : samples) sum += sample * sample;
    return samples.empty() ? 0 : std::sqrt(sum / static_cast<float>(samples.size()));
}

float AudioManager::GetMaxRms(std::span<const float> samples) {
    float max = 0;
    for (; samples.size() >= RmsBlock; samples = samples.subspan(RmsBlock))
        max = std::max(max, GetRms(samples.first(RmsBlock)));
    return max;
}

float AudioManager::GetDecibel(std::span<const float> samples) { return ToDecibels(GetMaxRms(samples)); }
