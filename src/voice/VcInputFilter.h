#pragma once
#include "engine/scene/Component.h"
#include <span>

// Changes the local player's voice before it is sent. Filters form a chain; those that aren't running are skipped.
class VcInputFilter : public Component {
    COMPONENT(VcInputFilter, Component)
public:
    // Applies this filter and all after it, until one of them drops the frame.
    void FilterRecursively(int index, std::span<float>& samples);

protected:
    void OnCreate() override;
    // Changes the samples in place, or drops the frame by emptying the span.
    virtual void Filter(int index, std::span<float>& samples) = 0;

private:
    Ref<VcInputFilter> _optionalNextInputFilter;
};

// Applies the microphone volume that the player has chosen.
class AudioGainFilter : public VcInputFilter {
    COMPONENT(AudioGainFilter, VcInputFilter)
protected:
    void Filter(int index, std::span<float>& samples) override;
};
