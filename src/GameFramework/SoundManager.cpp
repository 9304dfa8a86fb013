#include "GameFramework/SoundManager.h"
#include "audio/AudioManager.h"

namespace GameFramework {

static constexpr float MinDelay = 0.1f; // seconds

void SoundManager::PlayButtonClick() { AudioManager::PlayGlobalClip("Click", true, 1.15f, MinDelay / 2); }
void SoundManager::PlayError() { AudioManager::PlayGlobalClip("Error", true, 0.3f, MinDelay); }
void SoundManager::PlaySuccess() { AudioManager::PlayGlobalClip("Win", false, 0.4f, MinDelay); }

} // namespace GameFramework
