#include "GameFramework/UI/TweenVolume.h"
#include "engine/sound/AudioSource.h"

namespace GameFramework {

FIELDS(TweenVolume, from, to)

float TweenVolume::value() const {
    auto* source = Get<AudioSource>();
    return source ? source->Volume() : 0;
}

void TweenVolume::SetValue(float value) {
    auto* source = Get<AudioSource>();
    if (!source) return;
    source->SetVolume(value);
    source->SetEnabled(value > 0.01f);
}

} // namespace GameFramework
