#pragma once
#include "engine/sound/SoundClip.h"
#include "voice/VcAudioOutput.h"
#include "voice/VcConfig.h"

class AudioSource;
class HushVc;
class Player;

// Lets a player's voice be heard from his mouth. Frames are written into a clip that plays round and round, a little
// ahead of where it is heard; by its speed playing stays as far behind as the way of the frames demands.
class VcAudioSourceOutput : public VcAudioOutput {
    COMPONENT(VcAudioSourceOutput, VcAudioOutput)
protected:
    void OnCreate() override;
    void OnFrame() override;
    void ReceiveFrame(int index, std::span<const float> samples, float targetLatency) override;

private:
    void Write(int index, std::span<const float> samples);
    void Begin(int index);
    void End();
    int Slot(int index) const { return index % _config->framesPerClip; }
    float StartOf(int index) const { return static_cast<float>(Slot(index)) * _config->secondsPerFrame; }
    float Latency() const; // as it is

    // ---- Template
    Ref<HushVc> _hushVc;
    Ref<Player> _player;
    Ref<AudioSource> _audioSource;
    float _frameLifetime = 0.5f;       // seconds; older ones aren't heard any more
    float _maxNegativeLatency = 0.25f; // seconds; what seems more is a lead around the clip's end
    float _pitchProportionalGain = 1;  // for each second that it is too far behind
    float _pitchMaxCorrection = 0.2f;

    // ---- State
    const VcConfig* _config = nullptr;
    int _lifetime = 0; // in frames
    SoundClip _clip{VcConfig::SamplesPerClip};
    std::vector<float> _silence;
    int _firstFrame = -1, _newestFrame = -1; // none while nobody speaks
    int _loudFrame = -1;                     // the newest that wasn't silent
    double _newestTime = 0;
    float _targetLatency = 0;
};
