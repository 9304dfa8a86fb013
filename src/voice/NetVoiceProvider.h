#pragma once
#include "engine/net/NetComponent.h"
#include "voice/VcJitter.h"
#include "voice/VoiceCodec.h"
#include <optional>

class VcAudioSourceOutput;

// Carries a player's voice from its owner by way of the host to everyone else.
class NetVoiceProvider : public NetComponent {
    COMPONENT(NetVoiceProvider, NetComponent)
public:
    // Owner only: VoiceFrame::Samples samples, or none for silence.
    void SendFrame(std::span<const float> samples);

    // ---- Owner to host
    ServerCall<VoiceFrame> ServerRelayFrame{this, 0, &NetVoiceProvider::RelayFrame};

    // ---- Host to all but the owner
    ObserverCall<VoiceFrame> ObsReceiveFrame{this, 1, &NetVoiceProvider::ReceiveFrame, {.skipOwner = true}};

private:
    void RelayFrame(Connection sender, VoiceFrame frame);
    void ReceiveFrame(const VoiceFrame& frame);
    bool SpeaksTooFast();

    Ref<VcAudioSourceOutput> _output;

    std::optional<VcEncoder> _encoder; // made for those who speak, and who are heard
    std::optional<VcDecoder> _decoder;
    VcJitter _jitter;
    int _nextIndex = 0;

    // ---- Host only
    double _lastRelay = 0;
    float _relayed = 0; // frames lately
};
