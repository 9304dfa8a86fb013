/*
 * Couples the volume with the source's enabled state, using 0.01 as the limit of silence.
 */
#include "GameFramework/UI/TweenVolume.h"
#include "engine/sound/AudioSource.h"

namespace GameFramework {

FIELDS(TweenVolume, from, to)

float TweenVolume::value() const { return Companion<AudioSource>().Volume(); }

void TweenVolume::SetValue(float value) {
    auto& source = Companion<AudioSource>();
    // wasHeard must be read before SetEnabled below overwrites it.
    bool isHeard = value > 0.01f, wasHeard = source.IsEnabled();
    source.SetVolume(value);
    source.SetEnabled(isHeard);
    if (isHeard && !wasHeard && !source.IsPlaying()) source.Play();
}

} // namespace GameFramework
