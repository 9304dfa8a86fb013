#include "voice/RnnoiseVcInputFilter.h"
#include "engine/core/Log.h"
#include "engine/scene/Time.h"
#include "voice/HushVc.h"
#include <chrono>

FIELDS(RnnoiseVcInputFilter, _hushVc)

void RnnoiseVcInputFilter::OnEnable() {
    if (!_hushVc) return LogError("The voice hub is not set on the template.");
    if (_hushVc->Config().samplesPerFrame % Denoiser::FrameSize)
        return LogError("The noise filter needs frames in multiples of {} samples.", Denoiser::FrameSize);
    _coming = std::async(std::launch::async, &Denoiser::Create);
}

void RnnoiseVcInputFilter::OnDisable() {
    _coming = {};
    _denoiser.reset();
}

void RnnoiseVcInputFilter::Filter(int, std::span<float>& samples) {
    if (_coming.valid() &&
        (Time::IsSteady() || _coming.wait_for(std::chrono::seconds(0)) == std::future_status::ready))
        _denoiser = _coming.get();
    if (!_denoiser) return;
    constexpr size_t size = Denoiser::FrameSize;
    size_t needed = _hushVc->Config().samplesPerFrame;
    if (samples.size() != needed) return LogWarning("The noise filter needs {} samples.", needed);
    for (size_t i = 0; i < needed; i += size) _denoiser->Process(samples.subspan(i).first<size>());
}
