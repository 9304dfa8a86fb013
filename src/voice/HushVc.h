#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include "voice/FrameStopwatch.h"
#include "voice/HushSerializableReactiveProperty.h"
#include "voice/VcConfig.h"
#include "voice/VcJitter.h"
#include "voice/VoiceCodec.h"
#include <optional>

class NetVoiceProvider;
class VcAudioInput;
class VcAudioOutput;

// A player's voice. At his own peer it decides what of it is sent, at the others what is heard.
class HushVc : public Component {
    COMPONENT(HushVc, Component)
public:
    // While the player is in a session.
    void StartClient(NetVoiceProvider& netProvider, bool isLocalPlayer);
    void StopClient();

    // What the local player says; no samples while nothing should be heard.
    void SendFrame(int index, std::span<float> samples);
    // What this player has said; no data for silence.
    void ReceiveFrame(int index, double timestamp, float additionalLatency, std::span<const uint8_t> data);

    const VcConfig& Config() const { return _config; }

    // ---- The local player
    HushSerializableReactiveProperty<bool> isDeafened;   // hears nobody
    HushSerializableReactiveProperty<bool> isInputMuted; // is heard by nobody
    bool isEchoEnabled = false;                          // hears himself, to try it out
    bool isSineOverrideEnabled = false;                  // says one tone, to try it out

    // ---- The others
    HushSerializableReactiveProperty<bool> isOutputMuted; // isn't heard here

    // ---- All
    HushSerializableReactiveProperty<bool> isSpeaking; // or tries to

protected:
    void OnCreate() override { _config.Init(); }

private:
    bool CannotSpeak() const;
    bool ShouldLocalEcho() const { return _isLocalPlayer && isEchoEnabled; }
    std::span<const uint8_t> Encode(std::span<const float> samples);
    std::span<float> Decode(std::span<const uint8_t> data);
    void StopCodecTime(bool hasRunBefore);

    // ---- Template
    Ref<VcAudioInput> _audioInput;
    Ref<VcAudioOutput> _audioOutput;
    VcConfig _config;
    float _maxCodecMilliseconds = 50; // in one frame of the game, for all players
    bool _allowMultipleCodecWarningsPerFrame = false;

    // ---- State
    static inline Static<FrameStopwatch> _codecStopwatch;
    Ref<NetVoiceProvider> _netProvider;
    bool _isLocalPlayer = false;
    std::optional<VcEncoder> _encoder; // the local player's
    std::optional<VcDecoder> _decoder;
    std::optional<VcJitter> _jitter;
};
