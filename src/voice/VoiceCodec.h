#pragma once
#include "voice/VoiceFrame.h"
#include <memory>

struct OpusDecoder;
struct OpusEncoder;

// Makes a voice small: a frame takes some 60 bytes.
class VcEncoder {
public:
    VcEncoder();
    // Into the frame's bytes. What can't be encoded is silence.
    void EncodeFrame(std::span<const float> samples, VoiceFrame& frame);

private:
    std::unique_ptr<OpusEncoder, void (*)(OpusEncoder*)> _encoder;
};

class VcDecoder {
public:
    VcDecoder();
    // Valid until the next call; none when it is silence, or no voice at all.
    std::span<const float> DecodeFrame(std::span<const uint8_t> data);

private:
    std::unique_ptr<OpusDecoder, void (*)(OpusDecoder*)> _decoder;
    std::array<float, VoiceFrame::Samples> _samples;
};
