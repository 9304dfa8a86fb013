#pragma once
#include "engine/sound/SoundClip.h"
#include "voice/VcAudioInput.h"
#include "voice/VcMic.h"
#include <optional>

class HushVc;

// The microphone of the player at this peer.
class VcMicAudioInput : public VcAudioInput {
    COMPONENT(VcMicAudioInput, VcAudioInput)
public:
    void StartLocalPlayer() override;
    // To try voices out: a tone in place of what he says.
    void ToggleTone();

protected:
    void OnFrame() override;

private:
    Ref<HushVc> _hushVc;
    std::optional<VcMic> _mic;
    std::optional<SoundClip> _silence; // that is recorded while the tone sounds
};
