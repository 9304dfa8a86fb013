#include "voice/VcInputFilter.h"
#include "audio/AudioManager.h"
#include "engine/core/Log.h"

FIELDS(VcInputFilter, _optionalNextInputFilter)
FIELDS(AudioGainFilter)

static constexpr float BaseGain = 5; // microphones record quietly

void VcInputFilter::OnCreate() {
    if (_optionalNextInputFilter != this) return;
    LogWarning("An input filter was linked to itself; the link is removed.");
    _optionalNextInputFilter = nullptr;
}

void VcInputFilter::FilterRecursively(int index, std::span<float>& samples) {
    for (VcInputFilter* filter = this; filter && !samples.empty();
         filter = filter->_optionalNextInputFilter.Get())
        if (filter->IsRunning()) filter->Filter(index, samples);
}

void AudioGainFilter::Filter(int, std::span<float>& samples) {
    for (float& sample : samples) sample *= AudioManager::MicrophoneGain * BaseGain;
}
