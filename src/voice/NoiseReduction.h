#pragma once
#include <array>
#include <span>

// Reduces steady sounds behind a voice: a hum, a hiss, a fan. Works in three bands. In each, the quietest recent sound
// is taken for noise, and everything that isn't much louder is turned down.
class NoiseReduction {
public:
    static constexpr int BlockSize = 480; // samples; a hundredth of a second

    void Process(std::span<float, BlockSize> block);

private:
    struct Band {
        float power = 0, noise = 0; // average power of the samples
        float gain = 1;
    };
    std::array<Band, 3> _bands;
    float _low = 0, _middle = 0; // state of the filters between the bands
    bool _hasBegun = false;
};
