#include "voice/VcAudioSourceOutput.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "engine/sound/AudioSource.h"
#include "player/Player.h"
#include "player/PlayerMouth.h"

FIELDS(VcAudioSourceOutput, _player, _source)

static constexpr int FrameLifetime = 25; // frames; older ones aren't heard any more
static constexpr float MostNegativeLatency =
    0.25f; // seconds; what seems more is a lead around the clip's end
static constexpr float MostPitchCorrection = 0.2f;

static constexpr std::array<float, VoiceFrame::Samples> Silence{};

void VcAudioSourceOutput::Write(int index, std::span<const float> samples) {
    _clip.Write(index % FramesPerClip * VoiceFrame::Samples, samples.empty() ? Silence : samples);
}

// ---- Frames

void VcAudioSourceOutput::ReceiveFrame(int index, std::span<const float> samples, float targetLatency) {
    // Whoever is farther off than the clip is long has begun anew.
    if (_newestFrame < 0 || std::abs(int64_t{index} - _newestFrame) >= FramesPerClip) Begin(index);
    for (; _newestFrame < index; _newestFrame++) Write(_newestFrame + 1 + FramesPerClip - FrameLifetime, {});
    Write(index, samples);
    _newestTime = Time::Real();
    _targetLatency = targetLatency;
    _player->Mouth()->SetSamples(samples);
}

void VcAudioSourceOutput::Begin(int index) {
    End();
    _firstFrame = index;
    _newestFrame = index - 1;
}

void VcAudioSourceOutput::End() {
    _source->Stop();
    for (int i = 0; i < FramesPerClip; i++) Write(i, {});
    _firstFrame = _newestFrame = -1;
    _player->Mouth()->SetSamples({});
}

// ---- Playing

float VcAudioSourceOutput::Latency() const {
    float newest = static_cast<float>(_newestFrame % FramesPerClip) * VoiceFrame::Seconds;
    float behind = newest - _source->Time();
    if (behind < 0) behind += _clip.Length();
    if (behind > _clip.Length() - MostNegativeLatency) behind -= _clip.Length();
    return behind + static_cast<float>(Time::Real() - _newestTime);
}

void VcAudioSourceOutput::OnFrame() {
    if (_newestFrame < 0) return;
    auto waited = static_cast<float>(Time::Real() - _newestTime);
    if (waited > FrameLifetime * VoiceFrame::Seconds) return End();

    _source->object.SetPosition(_player->Mouth()->Jaw().Position());
    if (!_source->IsPlaying()) {
        float buffered = static_cast<float>(_newestFrame - _firstFrame + 1) * VoiceFrame::Seconds;
        if (waited + buffered < _targetLatency) return;
        _source->SetClip(&_clip);
        _source->SetTime(static_cast<float>(_firstFrame % FramesPerClip) * VoiceFrame::Seconds);
        _source->Play();
    }
    _source->SetPitch(1 + std::clamp(Latency() - _targetLatency, -MostPitchCorrection, MostPitchCorrection));
}
