#pragma once
#include "voice/VoiceFrame.h"
#include <memory>
#include <vector>

struct OpusDecoder;
struct OpusEncoder;
struct VcConfig;

// Compresses a voice: 20 ms take about 60 bytes.
class VcEncoder {
public:
    explicit VcEncoder(const VcConfig& config);
    // The result is valid until the next call; empty if the frame can't be encoded.
    std::span<const uint8_t> EncodeFrame(std::span<const float> samples);
    bool HasEncodedYet() const { return _hasEncodedYet; }

private:
    std::unique_ptr<OpusEncoder, void (*)(OpusEncoder*)> _encoder;
    std::array<uint8_t, VoiceFrame::MaxBytes> _buffer;
    bool _hasEncodedYet = false;
};

class VcDecoder {
public:
    explicit VcDecoder(const VcConfig& config);
    // The result is valid until the next call; empty if the data isn't a whole frame of a voice.
    std::span<float> DecodeFrame(std::span<const uint8_t> data);
    bool HasDecodedYet() const { return _hasDecodedYet; }

private:
    std::unique_ptr<OpusDecoder, void (*)(OpusDecoder*)> _decoder;
    std::vector<float> _buffer;
    bool _hasDecodedYet = false;
};
