#include "voice/VoiceCodec.h"
#include "voice/VcConfig.h"
#include <opus/opus.h>

// The codec's public header leaves these two out. Without them, the codec would choose its music mode for some voices,
// and the change can be heard.
static constexpr int SetForceMode = 11002, SilkOnly = 1000;

VcEncoder::VcEncoder(const VcConfig& config)
    : _encoder(opus_encoder_create(VcConfig::SamplesPerSecond, 1, config.application, nullptr),
               &opus_encoder_destroy) {
    opus_encoder_ctl(_encoder.get(), OPUS_SET_MAX_BANDWIDTH(OPUS_BANDWIDTH_WIDEBAND));
    opus_encoder_ctl(_encoder.get(), OPUS_SET_BANDWIDTH(OPUS_BANDWIDTH_WIDEBAND));
    opus_encoder_ctl(_encoder.get(), OPUS_SET_COMPLEXITY(config.complexity));
    opus_encoder_ctl(_encoder.get(), SetForceMode, opus_int32{SilkOnly});
    opus_encoder_ctl(_encoder.get(), OPUS_SET_LSB_DEPTH(16));
    opus_encoder_ctl(_encoder.get(), OPUS_SET_SIGNAL(config.signal));
}

std::span<const uint8_t> VcEncoder::EncodeFrame(std::span<const float> samples) {
    _hasEncodedYet = true;
    int size = opus_encode_float(_encoder.get(), samples.data(), static_cast<int>(samples.size()),
                                 _buffer.data(), static_cast<opus_int32>(_buffer.size()));
    return {_buffer.data(), static_cast<size_t>(std::max(size, 0))};
}

VcDecoder::VcDecoder(const VcConfig& config)
    : _decoder(opus_decoder_create(VcConfig::SamplesPerSecond, 1, nullptr), &opus_decoder_destroy),
      _buffer(config.samplesPerFrame) {}

std::span<float> VcDecoder::DecodeFrame(std::span<const uint8_t> data) {
    _hasDecodedYet = true;
    int size = static_cast<int>(_buffer.size());
    int count = opus_decode_float(_decoder.get(), data.data(), static_cast<opus_int32>(data.size()),
                                  _buffer.data(), size, 0);
    if (count != size) return {};
    return _buffer;
}
