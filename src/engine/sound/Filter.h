#pragma once
#include "engine/sound/SampleBuffer.h"
#include <algorithm>
#include <cmath>
#include <numbers>

// Lets through what lies below, above or around a frequency. It may be moved while it runs.
class Filter {
public:
    void Tune(float hz, float resonance) {
        float g =
            std::tan(std::numbers::pi_v<float> * std::clamp(hz, 10.0f, SampleRate * 0.45f) / SampleRate);
        _damping = 1 / resonance;
        _a = 1 / (1 + g * (g + _damping));
        _b = g * _a;
        _c = g * _b;
    }
    void Run(float input) {
        float rest = input - _second;
        band = _a * _first + _b * rest;
        low = _second + _b * _first + _c * rest;
        _first = 2 * band - _first;
        _second = 2 * low - _second;
        band *= _damping;
        high = input - band - low;
    }
    float low = 0, band = 0, high = 0;

private:
    float _a = 0, _b = 0, _c = 0, _damping = 1, _first = 0, _second = 0;
};
