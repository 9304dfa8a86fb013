#pragma once
#include "voice/Denoiser.h"
#include "voice/VcInputFilter.h"
#include <future>

class HushVc;

// Removes background noise from the player's voice.
class RnnoiseVcInputFilter : public VcInputFilter {
    COMPONENT(RnnoiseVcInputFilter, VcInputFilter)
protected:
    void OnEnable() override;
    void OnDisable() override;
    void Filter(int index, std::span<float>& samples) override;

private:
    Ref<HushVc> _hushVc;
    std::future<std::unique_ptr<Denoiser>> _coming; // from another thread, because it takes several frames
    std::unique_ptr<Denoiser> _denoiser;
};
