#include "voice/NoiseReduction.h"
#include "engine/math/Math.h"
#include <cmath>

// The filters between the bands, at 300 and 3000 Hz. Each moves this share of the way to the next sample.
static constexpr float LowPass = 0.0385f, MiddlePass = 0.325f;
static constexpr float PowerPass = 0.3f; // share of the way to a new block's power
// Growth in each block; slow, so that a long word isn't taken for noise.
static constexpr float NoiseRise = 1.02f;
static constexpr float LeastNoise = 1e-9f; // -90 dB
// Noise isn't even: sounds up to this many times as strong still count as noise.
static constexpr float Caution = 3;
// Not 0, because complete silence between words sounds like a broken connection.
static constexpr float LeastGain = 0.1f;

void NoiseReduction::Process(std::span<float, BlockSize> block) {
    std::array<std::array<float, BlockSize>, 3> parts; // their sum is the block
    std::array<float, 3> powers{};
    for (int i = 0; i < BlockSize; i++) {
        _low += (block[i] - _low) * LowPass;
        _middle += (block[i] - _middle) * MiddlePass;
        float samples[] = {_low, _middle - _low, block[i] - _middle};
        for (int band = 0; band < 3; band++) {
            parts[band][i] = samples[band];
            powers[band] += samples[band] * samples[band] / BlockSize;
        }
        block[i] = 0;
    }

    for (int i = 0; i < 3; i++) {
        Band& band = _bands[i];
        band.power = _hasBegun ? Lerp(band.power, powers[i], PowerPass) : powers[i];
        band.noise = _hasBegun ? std::min(band.noise * NoiseRise, band.power) : band.power;
        band.noise = std::max(band.noise, LeastNoise);
        float voice = 1 - Caution * band.noise / std::max(band.power, LeastNoise);
        float gain = std::max(LeastGain, std::sqrt(std::max(voice, 0.0f)));
        for (int sample = 0; sample < BlockSize; sample++)
            block[sample] += parts[i][sample] * Lerp(band.gain, gain, static_cast<float>(sample) / BlockSize);
        band.gain = gain;
    }
    _hasBegun = true;
}
