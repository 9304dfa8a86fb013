#pragma once
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"
#include "voice/VoiceFrame.h"

class HushVc;

// Sends a player's voice from its owner through the host to all others.
class NetVoiceProvider : public NetComponent {
    COMPONENT(NetVoiceProvider, NetComponent)
public:
    static inline Static<Ref<NetVoiceProvider>> LocalPlayerInstance;
    static bool IsLocalPlayerDeafened(); // also true while there is no local player

    // Owner only. Sends a frame; no data for silence.
    void RelayFrame(int index, double timestamp, std::span<const uint8_t> data);

    // ---- Owner to host
    ServerCall<VoiceFrame> ServerRelayFrame{this, 0, From::ItsOwner, &NetVoiceProvider::HandleRelayFrame};

    // ---- Host to all but the owner
    ObserverCall<VoiceFrame> ObsReceiveFrame{
        this, 1, &NetVoiceProvider::HandleReceiveFrame, {.skipOwner = true}};

protected:
    void OnClientStart() override;
    void OnClientStop() override;

private:
    void HandleRelayFrame(VoiceFrame frame);
    void HandleReceiveFrame(const VoiceFrame& frame);
    bool SpeaksTooFast();

    Ref<HushVc> _hushVc;

    // ---- Host only
    double _lastRelay = 0;
    float _relayed = 0; // frames relayed recently
};
