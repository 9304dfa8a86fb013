/*
 * Keeps a clip's samples as 16-bit atomics, so that one thread can change them while another
 * reads; Fill allocates them, so it must run before Set, Get or Copy.
 */
#include "engine/sound/SampleBuffer.h"
#include <algorithm>
#include <cmath>
#include <cstring>

int16_t ToSample(float value) {
    return static_cast<int16_t>(std::lrint(std::clamp(value, -1.0f, 1.0f) * 32767));
}

void SampleBuffer::Fill(std::string_view bytes) {
    size_t count = size_t(frames) * channels;
    _samples = std::make_unique<std::atomic<int16_t>[]>(count);
    // Bytes beyond the buffer are ignored, and frames without bytes stay silent.
    for (size_t i = 0; i < std::min(count, bytes.size() / sizeof(int16_t)); i++) {
        int16_t sample;
        std::memcpy(&sample, &bytes[i * sizeof sample], sizeof sample);
        _samples[i].store(sample, std::memory_order_relaxed);
    }
    // Whoever sees true through the acquire in IsReady also sees the samples stored above.
    _ready.store(true, std::memory_order_release);
    _ready.notify_all();
}

void SampleBuffer::Set(int frame, int channel, float value) {
    _samples[frame * channels + channel].store(ToSample(value), std::memory_order_relaxed);
}

void SampleBuffer::Copy(int first, int count, int channel, bool looping, float* out) const {
    // The second % is for negative starts: with 100 frames, -30 becomes 70.
    if (looping) first = (first % frames + frames) % frames;
    while (count > 0) {
        if (first >= 0 && first < frames) {
            int run = std::min(count, frames - first);
            for (int i = 0; i < run; i++) out[i] = Get(first + i, channel);
            out += run;
            count -= run;
            first = looping ? 0 : first + run;
        } else {
            *out++ = 0;
            first++;
            count--;
        }
    }
}

float FromDecibels(float decibels) { return std::pow(10.0f, decibels / 20); }
