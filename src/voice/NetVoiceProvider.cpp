#include "voice/NetVoiceProvider.h"
#include "engine/scene/Time.h"
#include "voice/HushVc.h"

FIELDS(NetVoiceProvider, _hushVc)

static constexpr float MaxRelayed = 100; // frames a second; no kind of frame needs more

void NetVoiceProvider::OnClientStart() {
    if (IsOwner()) LocalPlayerInstance = this;
    _hushVc->StartClient(*this, IsOwner());
}

void NetVoiceProvider::OnClientStop() {
    if (LocalPlayerInstance == this) LocalPlayerInstance = nullptr;
    _hushVc->StopClient();
}

bool NetVoiceProvider::IsLocalPlayerDeafened() {
    return !LocalPlayerInstance || LocalPlayerInstance->_hushVc->isDeafened;
}

// ---- The speaker

void NetVoiceProvider::RelayFrame(int index, double timestamp, std::span<const uint8_t> data) {
    VoiceFrame frame;
    frame.index = index;
    frame.timestamp = timestamp;
    frame.additionalLatency = Time::RealDelta();
    frame.length = static_cast<uint16_t>(data.size());
    std::copy(data.begin(), data.end(), frame.bytes.begin());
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

void NetVoiceProvider::HandleRelayFrame(VoiceFrame frame) {
    if (SpeaksTooFast()) return;
    frame.additionalLatency += Time::RealDelta();
    ObsReceiveFrame.Unreliable(frame);
}

// ---- The listeners

void NetVoiceProvider::HandleReceiveFrame(const VoiceFrame& frame) {
    float relaying = IsServer() ? Time::RealDelta() : 0; // the host gets the frame without this delay
    _hushVc->ReceiveFrame(frame.index, frame.timestamp, frame.additionalLatency - relaying, frame.Data());
}
