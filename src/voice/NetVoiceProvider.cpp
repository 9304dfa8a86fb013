#include "voice/NetVoiceProvider.h"
#include "engine/scene/Time.h"
#include "voice/VcAudioSourceOutput.h"

FIELDS(NetVoiceProvider, _output)

static constexpr float BufferedFrames = 2;
static constexpr float MaxRelayed = 100; // frames a second; twice of what a voice has

// ---- The speaker

void NetVoiceProvider::SendFrame(std::span<const float> samples) {
    VoiceFrame frame;
    frame.index = _nextIndex++;
    frame.timestamp = Time::Real();
    frame.additionalLatency = Time::RealDelta();
    if (!samples.empty()) {
        if (!_encoder) _encoder.emplace();
        _encoder->EncodeFrame(samples, frame);
    }
    if (IsServer())
        ObsReceiveFrame.Unreliable(frame);
    else
        ServerRelayFrame.Unreliable(frame);
}

// ---- The host

bool NetVoiceProvider::SpeaksTooFast() {
    double now = Time::Real();
    _relayed = std::max(_relayed - static_cast<float>(now - _lastRelay) * MaxRelayed, 0.0f) + 1;
    _lastRelay = now;
    return _relayed > MaxRelayed;
}

void NetVoiceProvider::RelayFrame(Connection sender, VoiceFrame frame) {
    if (sender != Owner() || SpeaksTooFast()) return;
    frame.additionalLatency += Time::RealDelta();
    ObsReceiveFrame.Unreliable(frame);
}

// ---- The listeners

void NetVoiceProvider::ReceiveFrame(const VoiceFrame& frame) {
    if (!_decoder) _decoder.emplace();
    float onTheWay =
        frame.additionalLatency - (IsServer() ? Time::RealDelta() : 0); // the host hears it at once
    float latency = BufferedFrames * VoiceFrame::Seconds + Time::RealDelta() + onTheWay +
                    _jitter.Update(frame.timestamp, Time::Real());
    _output->ReceiveFrame(frame.index, _decoder->DecodeFrame(frame.Data()), latency);
}
