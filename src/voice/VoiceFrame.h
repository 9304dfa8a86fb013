#pragma once
#include "engine/net/Wire.h"
#include <array>
#include <span>

// A short piece of somebody's voice, as it is sent.
struct VoiceFrame {
    static constexpr int MaxBytes = 1275;     // the most that the codec makes of one frame
    static constexpr float MaxLatency = 0.2f; // seconds; the most that can be sent
    static constexpr int MaxIndex = 1 << 30;
    static constexpr double MaxTimestamp = 1e9; // with larger values, the clock is too coarse

    int index = 0;               // the speaker's count of frames
    double timestamp = 0;        // seconds on the speaker's clock
    float additionalLatency = 0; // seconds that the frame has been on its way
    std::array<uint8_t, MaxBytes> bytes;
    uint16_t length = 0; // 0 for silence

    std::span<const uint8_t> Data() const { return {bytes.data(), length}; }
};

template<> struct WireTraits<VoiceFrame> {
    static void Write(MessageWriter& writer, const VoiceFrame& frame);
    static VoiceFrame Read(MessageReader& reader);
    static std::string Shape() { return "VoiceFrame"; }
};
