#pragma once
#include "engine/sound/SoundClip.h"
#include "voice/VcAudioInput.h"
#include "voice/VcMic.h"
#include <optional>

class HushVc;

// The microphone of the local player.
class VcMicAudioInput : public VcAudioInput {
    COMPONENT(VcMicAudioInput, VcAudioInput)
public:
    void StartLocalPlayer() override;
    // For testing: sends a tone instead of the voice.
    void ToggleTone();

protected:
    void OnFrame() override;

private:
    Ref<HushVc> _hushVc;
    std::optional<VcMic> _mic;
    std::optional<SoundClip> _silence; // recorded while the tone is sent
};
