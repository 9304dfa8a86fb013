#include "voice/RnnoiseVcInputFilter.h"
#include "engine/core/Log.h"

FIELDS(RnnoiseVcInputFilter)

void RnnoiseVcInputFilter::Filter(int, std::span<float>& samples) {
    constexpr size_t size = NoiseReduction::BlockSize;
    if (samples.size() % size)
        return LogWarning("The noise filter needs frames in multiples of {} samples.", size);
    for (size_t i = 0; i < samples.size(); i += size) _denoiser.Process(samples.subspan(i).first<size>());
}
