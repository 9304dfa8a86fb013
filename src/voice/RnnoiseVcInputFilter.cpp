#include "voice/RnnoiseVcInputFilter.h"
#include "engine/core/Log.h"
#include "voice/HushVc.h"

FIELDS(RnnoiseVcInputFilter, _hushVc)

void RnnoiseVcInputFilter::OnEnable() {
    if (!_hushVc) return LogError("The voice hub is not set on the template.");
    if (_hushVc->Config().samplesPerFrame % Denoiser::FrameSize)
        return LogError("The noise filter needs frames in multiples of {} samples.", Denoiser::FrameSize);
    _denoiser = Denoiser::Create();
}

void RnnoiseVcInputFilter::Filter(int, std::span<float>& samples) {
    if (!_denoiser) return;
    constexpr size_t size = Denoiser::FrameSize;
    size_t needed = _hushVc->Config().samplesPerFrame;
    if (samples.size() != needed) return LogWarning("The noise filter needs {} samples.", needed);
    for (size_t i = 0; i < needed; i += size) _denoiser->Process(samples.subspan(i).first<size>());
}
