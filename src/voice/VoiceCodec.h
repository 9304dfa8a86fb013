#pragma once
#include "voice/VoiceFrame.h"
#include <memory>
#include <vector>

struct OpusDecoder;
struct OpusEncoder;
struct VcConfig;

// Makes a voice small: a fiftieth of a second takes some 60 bytes.
class VcEncoder {
public:
    explicit VcEncoder(const VcConfig& config);
    // Valid until the next call; none when it can't be encoded.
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
    // Valid until the next call; none when it is no voice, or not a whole frame.
    std::span<float> DecodeFrame(std::span<const uint8_t> data);
    bool HasDecodedYet() const { return _hasDecodedYet; }

private:
    std::unique_ptr<OpusDecoder, void (*)(OpusDecoder*)> _decoder;
    std::vector<float> _buffer;
    bool _hasDecodedYet = false;
};
