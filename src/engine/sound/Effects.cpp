#include "engine/sound/Effects.h"
#include "engine/math/Math.h"
#include "engine/sound/SampleBuffer.h"
#include <array>

static constexpr float Ceiling = 0.9f; // the loudest sample of a finished track

void Distort(Track& track, float decibels) {
    float peak = 0.0001f, gain = FromDecibels(decibels);
    track.ForEachChannel([&](std::vector<float>& samples) {
        for (float sample : samples) peak = std::max(peak, std::abs(sample));
    });
    track.ForEachChannel([&](std::vector<float>& samples) {
        for (float& sample : samples) sample = std::tanh(sample / peak * gain);
    });
}

void Brighten(Track& track, float decibels) {
    static constexpr float Share = 0.11f; // by which the low part follows each sample: divides at 900 Hz
    float high = FromDecibels(decibels / 2), low = 1 / high;
    track.ForEachChannel([&](std::vector<float>& samples) {
        float slow = 0;
        for (float& sample : samples) {
            slow = LerpUnclamped(slow, sample, Share);
            sample = slow * low + (sample - slow) * high;
        }
    });
}

void AddEcho(Track& track, float seconds, float gain) {
    auto delay = std::max<size_t>(1, static_cast<size_t>(seconds * SampleRate));
    track.ForEachChannel([&](std::vector<float>& samples) {
        for (size_t i = delay; i < samples.size(); i++) samples[i] += samples[i - delay] * gain;
    });
}

namespace {
// The echo of a room: delay lines feed each other, so that the ear soon can't tell their echoes apart.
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
            _soft[i] = Lerp(_lines[i][_at[i]], _soft[i], 0.35f); // a room swallows high tones first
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

void BlendEnd(Track& track, size_t frames) {
    if (track.Frames() <= frames) return;
    size_t overlap = std::min(track.Frames() - frames, frames);
    // Where end and beginning overlap, tones in step with each other would get louder, and noise would get softer. So
    // measure how similar the two are.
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

void FoldEnd(Track& track, size_t frames) {
    track.ForEachChannel([&](std::vector<float>& samples) {
        for (size_t i = frames; i < samples.size(); i++) samples[i % frames] += samples[i];
        samples.resize(frames);
    });
}

static void Scale(Track& track, float gain) {
    track.ForEachChannel([gain](std::vector<float>& samples) {
        for (float& sample : samples) sample *= gain;
    });
}

// Turns the sound down from a few milliseconds before each peak until a few after it, so that the wave keeps its shape.
static void LimitPeaks(Track& track) {
    static constexpr size_t Part = SampleRate / 1000, Reach = 8;
    size_t parts = track.Frames() / Part + 2;
    std::vector<float> fits(parts, 1), lowest(parts, 1), gains(parts, 0);
    track.ForEachChannel([&](std::vector<float>& samples) {
        for (size_t i = 0; i < samples.size(); i++)
            fits[i / Part] = std::min(fits[i / Part], Ceiling / std::max(std::abs(samples[i]), Ceiling));
    });
    auto around = [&](size_t i, auto visit) {
        for (size_t k = i < Reach ? 0 : i - Reach; k < std::min(i + Reach + 1, parts); k++) visit(k);
    };
    for (size_t i = 0; i < parts; i++) around(i, [&](size_t k) { lowest[i] = std::min(lowest[i], fits[k]); });
    for (size_t i = 0; i < parts; i++) {
        float count = 0;
        around(i, [&](size_t k) { gains[i] += lowest[k], count++; });
        gains[i] /= count;
    }
    track.ForEachChannel([&](std::vector<float>& samples) {
        for (size_t i = 0; i < samples.size(); i++)
            samples[i] *= Lerp(gains[i / Part], gains[i / Part + 1], static_cast<float>(i % Part) / Part);
    });
}

void SetLoudness(Track& track, float decibels, float seconds) {
    static constexpr float BassWeight = 0.02f; // the ear hardly notices tones below 150 Hz
    static constexpr float MostLimiting = 2;   // a larger factor would make short sounds dull
    float window = std::min(seconds * SampleRate, static_cast<float>(track.Frames()) / 4);
    float peak = 0.0001f, loudest = 1e-8f, weight = 1 / std::max(window, 1.0f);
    track.ForEachChannel([&](std::vector<float>& samples) {
        float bass = 0, power = 0;
        for (float sample : samples) {
            peak = std::max(peak, std::abs(sample));
            bass = LerpUnclamped(bass, sample, BassWeight);
            power = LerpUnclamped(power, (sample - bass) * (sample - bass), weight);
            loudest = std::max(loudest, power);
        }
    });
    Scale(track, std::min(FromDecibels(decibels) / std::sqrt(loudest), MostLimiting * Ceiling / peak));
    LimitPeaks(track);
}
