#pragma once
#include "engine/scene/Component.h"
#include "engine/sound/SoundClip.h"
#include "voice/VoiceFrame.h"

class AudioSource;
class Player;

// Lets a player's voice be heard from his mouth. Frames are written into a clip that plays round and round, a little
// ahead of where it is heard; by its speed playing stays as far behind as the way of the frames demands.
class VcAudioSourceOutput : public Component {
    COMPONENT(VcAudioSourceOutput, Component)
public:
    // None for silence. `targetLatency` is how many seconds behind the newest frame it should be heard.
    void ReceiveFrame(int index, std::span<const float> samples, float targetLatency);

protected:
    void OnFrame() override;

private:
    static constexpr int FramesPerClip = VoiceFrame::PerSecond; // one second

    void Write(int index, std::span<const float> samples);
    void Begin(int index);
    void End();
    float Latency() const; // as it is

    Ref<Player> _player;
    Ref<AudioSource> _source;

    SoundClip _clip{FramesPerClip * VoiceFrame::Samples};
    int _firstFrame = -1, _newestFrame = -1; // none while nobody speaks
    double _newestTime = 0;
    float _targetLatency = 0;
};
