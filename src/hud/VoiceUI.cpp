#include "hud/VoiceUI.h"
#include "GameFramework/UI/Appear.h"
#include "core/ConnectionManager.h"
#include "engine/math/Math.h"
#include "engine/ui/Canvas.h"
#include "player/PlayerUI.h"

FIELDS(VoiceUI, _audioInputGroup, _audioVolRect)

static constexpr float Quiet = -70;                        // decibels; nothing is shown below
static constexpr float Faintest = -80.5f, Loudest = -0.5f; // decibels
static constexpr float SmallestSize = 0.75f;
static constexpr float FadeSeconds = 0.25f;

void VoiceUI::OnCreate() {
    if (ConnectionManager::IsUsingSteam) PlayerUI::SetVoiceVolume->Add(this, &VoiceUI::SetVoiceVolume);
}

void VoiceUI::SetVoiceVolume(float vol) {
    _audioVolRect->SetLocalScale(Vec3::One * Lerp(SmallestSize, 1.0f, InverseLerp(Faintest, Loudest, vol)));
    bool hides = vol <= Quiet;
    if (std::exchange(_isHidingVoiceVolume, hides) != hides)
        Appear::Fade(_audioInputGroup, hides ? 0 : 1, FadeSeconds);
}
