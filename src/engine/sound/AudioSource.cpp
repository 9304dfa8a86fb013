#include "engine/sound/AudioSource.h"
#include "engine/scene/Methods.h"
#include "engine/sound/MixerState.h"

FIELDS(AudioSource, _clip, _volume, _pitch, _spatialBlend, _minDistance, _maxDistance, _loop, _playOnEnable,
       _priority, _group)
METHODS(AudioSource, Play, Stop)

void AudioSource::OnEnable() {
    if (_playOnEnable) Play();
}

void AudioSource::Play() {
    MixerState& mixer = MixerState::Get();
    mixer.Stop(_voice);
    _voice = _clip && IsRunning() ? mixer.Start(*this, *_clip, 1, _loop, _startTime) : 0;
    _startTime = 0;
}

void AudioSource::Stop() {
    MixerState::Get().StopAll(*this);
    _startTime = 0;
}

bool AudioSource::IsPlaying() const { return MixerState::Get().IsPlaying(_voice); }

void AudioSource::PlayOneShot(SoundClip* clip, float volume) {
    if (clip && IsRunning()) MixerState::Get().Start(*this, *clip, volume, false, 0);
}

float AudioSource::Time() const {
    return IsPlaying() ? static_cast<float>(MixerState::Get().FrameOf(_voice)) / SampleRate : _startTime;
}

void AudioSource::SetTime(float seconds) {
    bool plays = IsPlaying();
    _startTime = seconds;
    if (plays) Play();
}

float AudioSource::Loudness() const {
    static constexpr int Window = 1024;
    static constexpr float Silence = 0.0001f;
    MixerState& mixer = MixerState::Get();
    if (!IsPlaying() || !mixer.SamplesOf(_voice).IsReady()) return -80;
    float samples[Window], sum = 0;
    mixer.SamplesOf(_voice).Copy(mixer.FrameOf(_voice) - Window, Window, 0, _loop, samples);
    for (float sample : samples) sum += sample * sample;
    return 20 * std::log10(std::max(std::sqrt(sum / Window) * _volume, Silence));
}
