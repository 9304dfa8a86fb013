#include "voice/AudioInputTypeFilter.h"
#include "audio/AudioManager.h"
#include "player/Player.h"
#include "player/PlayerMouth.h"
#include "player/PlayerUI.h"

FIELDS(AudioInputTypeFilter, _player)

static bool IsHeard() {
    VoiceInputType type = AudioManager::VoiceInputType;
    return type == VoiceInputType::Always ||
           (type == VoiceInputType::PushToTalk && AudioManager::IsHoldingPushToTalk);
}

void AudioInputTypeFilter::Filter(int, std::span<float>& samples) {
    if (!IsHeard()) samples = {};
    PlayerUI::SetVoiceVolume(AudioManager::GetDecibel(samples));
    _player->Mouth()->SetSamples(samples);
}
