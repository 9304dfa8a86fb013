#include "engine/sound/AudioListener.h"
#include "engine/sound/MixerState.h"

FIELDS(AudioListener)

void AudioListener::OnEnable() { MixerState::Get().listeners.push_back(this); }
void AudioListener::OnDisable() { std::erase(MixerState::Get().listeners, this); }
