#pragma once
#include "voice/Denoiser.h"
#include "voice/VcInputFilter.h"

class HushVc;

// Removes background noise from the player's voice.
class RnnoiseVcInputFilter : public VcInputFilter {
    COMPONENT(RnnoiseVcInputFilter, VcInputFilter)
protected:
    void OnEnable() override;
    void OnDisable() override { _denoiser.reset(); }
    void Filter(int index, std::span<float>& samples) override;

private:
    Ref<HushVc> _hushVc;
    std::unique_ptr<Denoiser> _denoiser;
};
