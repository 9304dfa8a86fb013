#pragma once
#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include <span>

class VcInputFilter;

// The source of the local player's voice.
class VcAudioInput : public Component {
    COMPONENT(VcAudioInput, Component)
public:
    virtual void StartLocalPlayer() = 0;

    // Raised for each frame, with its number, counted from 0. Frames that a filter has dropped have no samples.
    Event<int, std::span<float>> OnFrameReady;

protected:
    void SendAndFilterFrame(int index, std::span<float> samples);

private:
    Ref<VcInputFilter> _optionalFirstInputFilter;
};
