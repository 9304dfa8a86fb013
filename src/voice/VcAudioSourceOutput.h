#pragma once
#include "engine/sound/SoundClip.h"
#include "voice/VcAudioOutput.h"
#include "voice/VcConfig.h"

class AudioSource;
class HushVc;
class Player;

// Plays a player's voice from the player's mouth. Frames are written into a clip that plays in a loop, a little ahead
// of the playing position. The playing speed changes slightly to keep the wanted delay.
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
    float Latency() const; // the actual delay, in seconds

    // ---- Template
    Ref<HushVc> _hushVc;
    Ref<Player> _player;
    Ref<AudioSource> _audioSource;
    float _frameLifetime = 0.5f; // seconds; older frames aren't played any more
    // Seconds; a larger delay means that playing is ahead of the newest frame, across the clip's end.
    float _maxNegativeLatency = 0.25f;
    float _pitchProportionalGain = 1; // change of the speed for each second of wrong delay
    float _pitchMaxCorrection = 0.2f;

    // ---- State
    const VcConfig* _config = nullptr;
    int _lifetime = 0; // in frames
    SoundClip _clip{VcConfig::SamplesPerClip};
    std::vector<float> _silence;
    int _firstFrame = -1, _newestFrame = -1; // -1 while nobody speaks
    int _loudFrame = -1;                     // the newest frame that wasn't silent
    double _newestTime = 0;
    float _targetLatency = 0;
};
