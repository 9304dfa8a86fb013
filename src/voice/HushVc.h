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

// A player's voice. On the player's own peer it decides what is sent; on other peers, what is heard.
class HushVc : public Component {
    COMPONENT(HushVc, Component)
public:
    // Called when the player enters a session; StopClient when the player leaves it.
    void StartClient(NetVoiceProvider& netProvider, bool isLocalPlayer);
    void StopClient();

    // Sends a frame of the local player's voice; no samples for silence.
    void SendFrame(int index, std::span<float> samples);
    // Plays a frame of this player's voice; no data for silence.
    void ReceiveFrame(int index, double timestamp, float additionalLatency, std::span<const uint8_t> data);

    const VcConfig& Config() const { return _config; }

    // ---- The local player
    HushSerializableReactiveProperty<bool> isDeafened;   // hears nobody, and isn't heard
    HushSerializableReactiveProperty<bool> isInputMuted; // isn't heard by anybody
    bool isEchoEnabled = false;                          // the player hears the own voice, for testing
    bool isSineOverrideEnabled = false;                  // sends a tone instead of the voice, for testing

    // ---- Other players
    HushSerializableReactiveProperty<bool> isOutputMuted; // this peer doesn't play the player's voice

    // ---- All players
    HushSerializableReactiveProperty<bool> isSpeaking; // also while muted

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
    float _maxCodecMilliseconds = 50; // for the voices of all players, in one frame of the game
    bool _allowMultipleCodecWarningsPerFrame = false;

    // ---- State
    static inline Static<FrameStopwatch> _codecStopwatch;
    Ref<NetVoiceProvider> _netProvider;
    bool _isLocalPlayer = false;
    std::optional<VcEncoder> _encoder; // only for the local player
    std::optional<VcDecoder> _decoder;
    std::optional<VcJitter> _jitter;
};
