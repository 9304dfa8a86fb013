#pragma once
#include <atomic>
#include <memory>
#include <string_view>

inline constexpr int SampleRate = 48000;

// The samples of a clip, shared with the mixer's thread. They can be written while they are heard.
class SampleBuffer {
public:
    SampleBuffer(int channels, int frames) : channels(channels), frames(frames > 0 ? frames : 1) {}

    const int channels, frames; // a frame has one sample for each channel

    // Until they are made, a voice that plays them waits.
    bool IsReady() const { return _ready.load(std::memory_order_acquire); }
    void WaitUntilReady() const { _ready.wait(false, std::memory_order_acquire); }
    // Once, with the frames as they lie in memory; nothing makes silence.
    void Fill(std::string_view bytes);

    // Only while it is ready.
    float Get(int frame, int channel) const {
        return static_cast<float>(_samples[frame * channels + channel].load(std::memory_order_relaxed)) /
               32768;
    }
    void Set(int frame, int channel, float value);
    // Copies frames of one channel, each index wrapped around the end or, without looping, silent outside.
    void Copy(int first, int count, int channel, bool looping, float* out) const;

private:
    std::unique_ptr<std::atomic<int16_t>[]> _samples;
    std::atomic<bool> _ready = false;
};

int16_t ToSample(float value);
// As a factor.
float FromDecibels(float decibels);
