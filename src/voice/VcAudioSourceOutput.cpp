#include "voice/VcAudioSourceOutput.h"
#include "engine/scene/Time.h"
#include "engine/sound/AudioSource.h"
#include "player/Player.h"
#include "player/PlayerMouth.h"
#include "voice/HushVc.h"

FIELDS(VcAudioSourceOutput, _hushVc, _player, _audioSource, _frameLifetime, _maxNegativeLatency,
       _pitchProportionalGain, _pitchMaxCorrection)

void VcAudioSourceOutput::OnCreate() {
    _config = &_hushVc->Config();
    _lifetime = static_cast<int>(_frameLifetime * static_cast<float>(_config->framesPerSecond));
    _silence.resize(_config->samplesPerFrame);
}

void VcAudioSourceOutput::Write(int index, std::span<const float> samples) {
    _clip.Write(Slot(index) * _config->samplesPerFrame, samples.empty() ? _silence : samples);
}

// ---- Frames

void VcAudioSourceOutput::ReceiveFrame(int index, std::span<const float> samples, float targetLatency) {
    // If the number is further off than the clip is long, the speaker has started again.
    bool begins = _newestFrame < 0 || std::abs(int64_t{index} - _newestFrame) >= _config->framesPerClip;
    if (begins && samples.empty()) return;
    if (begins) Begin(index);
    // Too late: its place in the clip is already used for new frames.
    if (index <= _newestFrame - _lifetime) return;

    for (; _newestFrame < index; _newestFrame++)
        Write(_newestFrame + 1 + _config->framesPerClip - _lifetime, {});
    Write(index, samples);
    if (!samples.empty()) _loudFrame = std::max(_loudFrame, index);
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
    _audioSource->Stop();
    for (int i = 0; i < _config->framesPerClip; i++) Write(i, {});
    _firstFrame = _newestFrame = _loudFrame = -1;
    _player->Mouth()->SetSamples({});
}

// ---- Playing

float VcAudioSourceOutput::Latency() const {
    float behind = StartOf(_newestFrame) - _audioSource->Time();
    if (behind < 0) behind += _clip.Length();
    if (behind > _clip.Length() - _maxNegativeLatency) behind -= _clip.Length();
    return behind + static_cast<float>(Time::Real() - _newestTime);
}

void VcAudioSourceOutput::OnFrame() {
    if (_newestFrame < 0) return;
    auto waited = static_cast<float>(Time::Real() - _newestTime);
    if (waited > _frameLifetime || _newestFrame - _loudFrame > _lifetime) return End();

    _audioSource->object.SetPosition(_player->Mouth()->Jaw().Position());
    if (!_audioSource->IsPlaying()) {
        float buffered = static_cast<float>(_newestFrame - _firstFrame + 1) * _config->secondsPerFrame;
        if (waited + buffered < _targetLatency) return;
        _audioSource->SetClip(&_clip);
        _audioSource->SetTime(StartOf(_firstFrame));
        _audioSource->Play();
    }
    float error = Latency() - _targetLatency;
    _audioSource->SetPitch(
        1 + std::clamp(error * _pitchProportionalGain, -_pitchMaxCorrection, _pitchMaxCorrection));
}
