#include "voice/VoiceFrame.h"
#include "engine/math/Math.h"
#include <cmath>
#include <cstring>

void WireTraits<VoiceFrame>::Write(MessageWriter& writer, const VoiceFrame& frame) {
    writer.Int(frame.index);
    writer.Bytes(&frame.timestamp, sizeof frame.timestamp);
    writer.Byte(static_cast<uint8_t>(Clamp01(frame.additionalLatency / VoiceFrame::MaxLatency) * 255));
    writer.Bytes(&frame.length, sizeof frame.length);
    writer.Bytes(frame.bytes.data(), frame.length);
}

VoiceFrame WireTraits<VoiceFrame>::Read(MessageReader& reader) {
    VoiceFrame frame;
    frame.index = static_cast<int>(reader.Int(0, VoiceFrame::MaxIndex));
    std::memcpy(&frame.timestamp, reader.Bytes(sizeof frame.timestamp), sizeof frame.timestamp);
    if (!(std::abs(frame.timestamp) <= VoiceFrame::MaxTimestamp))
        throw BadMessage("no clock shows that time");
    frame.additionalLatency = static_cast<float>(reader.Byte()) / 255 * VoiceFrame::MaxLatency;
    std::memcpy(&frame.length, reader.Bytes(sizeof frame.length), sizeof frame.length);
    if (frame.length > VoiceFrame::MaxBytes) throw BadMessage("a piece of a voice is too long");
    std::copy_n(reader.Bytes(frame.length), frame.length, frame.bytes.data());
    return frame;
}
