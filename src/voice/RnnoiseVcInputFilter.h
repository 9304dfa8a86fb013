#pragma once
#include "voice/NoiseReduction.h"
#include "voice/VcInputFilter.h"

// Removes background noise from the player's voice.
class RnnoiseVcInputFilter : public VcInputFilter {
    COMPONENT(RnnoiseVcInputFilter, VcInputFilter)
protected:
    void OnEnable() override { _denoiser = {}; }
    void Filter(int index, std::span<float>& samples) override;

private:
    NoiseReduction _denoiser;
};
