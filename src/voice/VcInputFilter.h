#pragma once
#include "engine/scene/Component.h"
#include <span>

// Changes what a player says before anyone hears it. Filters stand in a chain; those that aren't running are skipped.
class VcInputFilter : public Component {
    COMPONENT(VcInputFilter, Component)
public:
    // This one and all after it, as long as there is something to hear.
    void FilterRecursively(int index, std::span<float>& samples);

protected:
    void OnCreate() override;
    // In place; or drops the frame by leaving none.
    virtual void Filter(int index, std::span<float>& samples) = 0;

private:
    Ref<VcInputFilter> _optionalNextInputFilter;
};

// As loud as the player wants.
class AudioGainFilter : public VcInputFilter {
    COMPONENT(AudioGainFilter, VcInputFilter)
protected:
    void Filter(int index, std::span<float>& samples) override;
};
