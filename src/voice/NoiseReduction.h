#pragma once
#include <array>
#include <span>

// Makes quiet what sounds on and on behind a voice: a hum, a hiss, a fan. In each of three bands, what has been the
// quietest lately is taken for noise, and whatever isn't much louder is turned down.
class NoiseReduction {
public:
    static constexpr int BlockSize = 480; // a hundredth of a second

    void Process(std::span<float, BlockSize> block);

private:
    struct Band {
        float power = 0, noise = 0; // of samples, on average
        float gain = 1;
    };
    std::array<Band, 3> _bands;
    float _low = 0, _middle = 0; // what passes the limits between them
    bool _hasBegun = false;
};
