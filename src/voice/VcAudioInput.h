#pragma once
#include "engine/scene/Component.h"
#include <span>

class NetVoiceProvider;
class Player;

// What the player at this peer says. No microphone is ever opened; a tone can stand in for one.
class VcAudioInput : public Component {
    COMPONENT(VcAudioInput, Component)
public:
    // The next VoiceFrame::Samples samples, which it makes as loud as the player wants.
    void SendAndFilterFrame(std::span<float> samples);

    void ToggleTone() { _hasTone = !_hasTone; }

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    Ref<Player> _player;
    Ref<NetVoiceProvider> _provider;
    bool _hasTone = false;
    float _unsent = 0; // seconds of the tone
};
