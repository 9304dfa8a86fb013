#pragma once
#include "engine/sound/SampleBuffer.h"
#include <algorithm>
#include <cmath>
#include <numbers>

// Lets through the tones above (High), below (Low) or around (Band) a frequency, which may change while the filter
// runs.
class Filter {
public:
    enum Kind : uint8_t { High, Low, Band };
    explicit Filter(Kind kind) : _kind(kind) {}

    void Tune(float hz, float resonance) {
        float g =
            std::tan(std::numbers::pi_v<float> * std::clamp(hz, 10.0f, SampleRate * 0.45f) / SampleRate);
        _damping = 1 / resonance;
        _a = 1 / (1 + g * (g + _damping));
        _b = g * _a;
        _c = g * _b;
    }

    float Run(float input) {
        float rest = input - _second;
        float band = _a * _first + _b * rest, low = _second + _b * _first + _c * rest;
        _first = 2 * band - _first;
        _second = 2 * low - _second;
        band *= _damping;
        return _kind == Low ? low : _kind == Band ? band : input - band - low;
    }

private:
    Kind _kind;
    float _a = 0, _b = 0, _c = 0, _damping = 1, _first = 0, _second = 0;
};
