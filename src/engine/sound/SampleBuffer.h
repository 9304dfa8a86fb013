#pragma once
#include <atomic>
#include <memory>
#include <string_view>

inline constexpr int SampleRate = 48000;

// The samples of a clip, shared with the mixer's thread. They can be changed while they are played.
class SampleBuffer {
public:
    SampleBuffer(int channels, int frames, float gain = 1)
        : channels(channels), frames(frames > 0 ? frames : 1), gain(gain) {}

    const int channels, frames; // a frame has one sample for each channel
    const float gain;           // the factor by which voices play the samples louder than they are

    // False until the samples are made. A voice that plays them waits for that.
    bool IsReady() const { return _ready.load(std::memory_order_acquire); }
    void WaitUntilReady() const { _ready.wait(false, std::memory_order_acquire); }
    // Call this once, with the frames as they lie in memory. An empty text makes silence.
    void Fill(std::string_view bytes);

    // Only call this when the samples are ready.
    float Get(int frame, int channel) const {
        return static_cast<float>(_samples[frame * channels + channel].load(std::memory_order_relaxed)) /
               32768;
    }
    void Set(int frame, int channel, float value);
    // Copies frames of one channel. Beyond the end, it goes on at the beginning if `looping`, else with silence.
    void Copy(int first, int count, int channel, bool looping, float* out) const;

private:
    std::unique_ptr<std::atomic<int16_t>[]> _samples;
    std::atomic<bool> _ready = false;
};

int16_t ToSample(float value);
// Returns a factor.
float FromDecibels(float decibels);
