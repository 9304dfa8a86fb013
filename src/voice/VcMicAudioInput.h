#pragma once
#include "engine/core/World.h"
#include "engine/scene/Routine.h"
#include "engine/sound/SoundClip.h"
#include "voice/HushSerializableReactiveProperty.h"
#include "voice/VcAudioInput.h"
#include "voice/VcMic.h"
#include <optional>

class HushVc;

// The microphone of the local player.
class VcMicAudioInput : public VcAudioInput {
    COMPONENT(VcMicAudioInput, VcAudioInput)
public:
    // The name of the microphone that the player has chosen; "" for any.
    static inline Static<HushSerializableReactiveProperty<std::string>> Micro;

    void StartLocalPlayer() override;
    // For testing: sends a tone instead of the voice.
    void ToggleTone();

protected:
    void OnFrame() override;

private:
    Routine Reconnect();

    Ref<HushVc> _hushVc;
    std::optional<VcMic> _mic;
    std::optional<SoundClip> _silence; // recorded while the tone is sent
};
