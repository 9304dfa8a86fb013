#include "engine/sound/Effects.h"
#include "engine/math/Math.h"
#include "engine/sound/SampleBuffer.h"
#include <array>

void Distort(Track& track, float decibels) {
    float peak = 0.0001f, gain = std::pow(10.0f, decibels / 20);
    track.ForEachChannel([&](std::vector<float>& samples) {
        for (float sample : samples) peak = std::max(peak, std::abs(sample));
    });
    track.ForEachChannel([&](std::vector<float>& samples) {
        for (float& sample : samples) sample = std::tanh(sample / peak * gain);
    });
}

void AddEcho(Track& track, float seconds, float gain) {
    auto delay = std::max<size_t>(1, static_cast<size_t>(seconds * SampleRate));
    track.ForEachChannel([&](std::vector<float>& samples) {
        for (size_t i = delay; i < samples.size(); i++) samples[i] += samples[i - delay] * gain;
    });
}

namespace {
// Delays that feed each other, so that their echoes soon can't be told apart.
class Room {
public:
    explicit Room(float seconds) {
        static constexpr int Lengths[] = {1433, 1601, 1867, 2053,
                                          2251, 2399, 2617, 2797}; // without common factors
        for (int i = 0; i < Lines; i++) {
            _lines[i].resize(Lengths[i]);
            _gains[i] = std::exp(-6.9f * static_cast<float>(Lengths[i]) / SampleRate / seconds);
        }
    }

    void Run(float left, float right, float& outLeft, float& outRight) {
        float ends[Lines], sum = 0;
        for (int i = 0; i < Lines; i++) {
            _soft[i] = Lerp(_lines[i][_at[i]], _soft[i], 0.35f); // high tones are swallowed first
            ends[i] = _soft[i] * _gains[i];
            sum += ends[i];
        }
        sum *= 2.0f / Lines;
        for (int i = 0; i < Lines; i++) {
            _lines[i][_at[i]] = (i % 2 ? right : left) + ends[i] - sum;
            if (++_at[i] == _lines[i].size()) _at[i] = 0;
        }
        outLeft = (ends[0] - ends[2] + ends[4] - ends[6]) * 0.5f;
        outRight = (ends[1] - ends[3] + ends[5] - ends[7]) * 0.5f;
    }

private:
    static constexpr int Lines = 8;
    std::array<std::vector<float>, Lines> _lines;
    std::array<float, Lines> _gains, _soft{};
    std::array<size_t, Lines> _at{};
};
} // namespace

void AddReverb(const Track& from, float gain, float seconds, Track& to) {
    Room room(seconds);
    float left = 0, right = 0;
    for (size_t i = 0; i < to.Frames(); i++) {
        room.Run(from.left[i], from.right.empty() ? from.left[i] : from.right[i], left, right);
        if (to.right.empty()) {
            to.left[i] += (left + right) * 0.5f * gain;
            continue;
        }
        to.left[i] += left * gain;
        to.right[i] += right * gain;
    }
}

void CloseLoop(Track& track, size_t frames) {
    if (track.Frames() <= frames) return;
    size_t overlap = std::min(track.Frames() - frames, frames);
    // Tones that go on in step would swell where both ends sound at once, noise would sink: find out what it is.
    double both = 0, start = 1e-9, end = 1e-9;
    for (size_t i = 0; i < overlap; i++) {
        both += track.left[i] * track.left[frames + i];
        start += track.left[i] * track.left[i];
        end += track.left[frames + i] * track.left[frames + i];
    }
    auto likeness = static_cast<float>(both / std::sqrt(start * end));
    track.ForEachChannel([&](std::vector<float>& samples) {
        for (size_t i = 0; i < overlap; i++) {
            float in = static_cast<float>(i) / static_cast<float>(overlap), out = 1 - in;
            float power = in * in + out * out + 2 * in * out * std::max(likeness, 0.0f);
            samples[i] = (samples[i] * in + samples[frames + i] * out) / std::sqrt(power);
        }
        samples.resize(frames);
    });
}

void SetLoudness(Track& track, float decibels) {
    static constexpr size_t Window = SampleRate / 20;
    static constexpr float Loudest = 0.9f, BassWeight = 0.02f; // the ear hardly counts what lies below 150 Hz
    float peak = 0.0001f, loudest = 0.0001f;
    track.ForEachChannel([&](std::vector<float>& samples) {
        float bass = 0, power = 0;
        for (size_t i = 0; i < samples.size(); i++) {
            peak = std::max(peak, std::abs(samples[i]));
            bass = LerpUnclamped(bass, samples[i], BassWeight);
            power += ((samples[i] - bass) * (samples[i] - bass) - power) / Window;
            loudest = std::max(loudest, std::sqrt(power));
        }
    });
    float gain = std::min(std::pow(10.0f, decibels / 20) / loudest, Loudest / peak);
    track.ForEachChannel([&](std::vector<float>& samples) {
        for (float& sample : samples) sample *= gain;
    });
}
