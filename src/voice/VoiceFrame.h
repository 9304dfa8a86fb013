#pragma once
#include "engine/net/Wire.h"
#include <array>
#include <span>

// A moment of somebody's voice on its way.
struct VoiceFrame {
    static constexpr int MaxBytes = 1275;     // that the codec makes of one
    static constexpr float MaxLatency = 0.2f; // that can be told
    static constexpr int MaxIndex = 1 << 30;
    static constexpr double MaxTimestamp = 1e9; // beyond it a clock loses its fractions

    int index = 0;               // counted by the speaker
    double timestamp = 0;        // seconds on the speaker's clock
    float additionalLatency = 0; // seconds on the way so far
    std::array<uint8_t, MaxBytes> bytes;
    uint16_t length = 0; // none for silence

    std::span<const uint8_t> Data() const { return {bytes.data(), length}; }
};

template<> struct WireTraits<VoiceFrame> {
    static void Write(MessageWriter& writer, const VoiceFrame& frame);
    static VoiceFrame Read(MessageReader& reader);
};
