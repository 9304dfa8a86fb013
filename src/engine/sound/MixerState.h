#pragma once
// What the mixer keeps for each running game. For the sources of this folder only.

#include "engine/core/World.h"
#include "engine/sound/AudioListener.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/SoundDevice.h"
#include "engine/sound/SoundRecorder.h"
#include "engine/sound/VoiceMix.h"

struct MixerState {
    static MixerState& Get();

    // Returns the number of the voice that plays the clip; 0 if all voices play something more important.
    uint32_t Start(AudioSource& source, SoundClip& clip, float volume, bool loop, float time);
    void Stop(uint32_t voice);
    void StopAll(const AudioSource& source);
    bool IsPlaying(uint32_t voice) const;
    // Only call this for voices that are playing.
    int FrameOf(uint32_t voice) const;
    const SampleBuffer& SamplesOf(uint32_t voice) const;
    float Heard(int group) const; // see Mixer

    void Update(float seconds);
    int Gaps() const { return _device.Gaps(); }

    bool wantsDevice = false;
    SoundRecorder recorder;
    std::vector<Ref<AudioListener>> listeners;
    std::array<float, SoundGroup::Max> levels{};   // decibels
    std::array<float, SoundGroup::Max> dullness{}; // 0 to 1

private:
    struct Playing {
        std::shared_ptr<SampleBuffer> samples; // null if the voice is free
        Ref<AudioSource> source;
        float volume = 1;
    };
    struct Retired {
        std::shared_ptr<SampleBuffer> samples;
        // The first order without these samples. When the mix follows this order, nobody reads the samples any more.
        uint32_t order;
    };

    void UpdateVoices();
    int FindPlace(int priority) const;
    void Release(int place);
    VoiceGains GainsOf(const AudioSource& source) const;
    float DullnessOf(const AudioSource& source) const;
    void KeepDeviceOpen(float seconds);
    void PlayUnheard(float seconds);

    VoiceMix _mix;
    VoiceMix::Orders _orders;
    std::array<Playing, VoiceMix::MaxVoices> _playing;
    std::vector<Retired> _retired;
    uint32_t _started = 0, _order = 0;

    double _unheard = 0; // part of a frame
    float _retryIn = 0, _retryDelay = 0;
    bool _isOpen = false;
    SoundDevice _device{[](void* state, float* stereo, int frames) {
                            auto* self = static_cast<MixerState*>(state);
                            self->_mix.Render(stereo, frames);
                            self->recorder.Take(stereo, frames);
                        },
                        this}; // must be the last member: its thread uses all members above
};
