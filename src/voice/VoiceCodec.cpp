#include "voice/VoiceCodec.h"
#include <opus/opus.h>

VcEncoder::VcEncoder()
    : _encoder(opus_encoder_create(SampleRate, 1, OPUS_APPLICATION_VOIP, nullptr), &opus_encoder_destroy) {
    opus_encoder_ctl(_encoder.get(), OPUS_SET_MAX_BANDWIDTH(OPUS_BANDWIDTH_WIDEBAND));
    opus_encoder_ctl(_encoder.get(), OPUS_SET_SIGNAL(OPUS_SIGNAL_VOICE));
    opus_encoder_ctl(_encoder.get(), OPUS_SET_COMPLEXITY(10));
}

void VcEncoder::EncodeFrame(std::span<const float> samples, VoiceFrame& frame) {
    int size = opus_encode_float(_encoder.get(), samples.data(), static_cast<int>(samples.size()),
                                 frame.bytes.data(), VoiceFrame::MaxBytes);
    frame.length = static_cast<uint16_t>(std::max(size, 0));
}

VcDecoder::VcDecoder() : _decoder(opus_decoder_create(SampleRate, 1, nullptr), &opus_decoder_destroy) {}

std::span<const float> VcDecoder::DecodeFrame(std::span<const uint8_t> data) {
    if (data.empty()) return {};
    int count = opus_decode_float(_decoder.get(), data.data(), static_cast<opus_int32>(data.size()),
                                  _samples.data(), VoiceFrame::Samples, 0);
    if (count != VoiceFrame::Samples) return {};
    return _samples;
}
