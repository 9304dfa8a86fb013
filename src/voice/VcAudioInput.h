#pragma once
#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include <span>

class VcInputFilter;

// Where the voice of the player at this peer comes from.
class VcAudioInput : public Component {
    COMPONENT(VcAudioInput, Component)
public:
    virtual void StartLocalPlayer() = 0;

    // Frames are counted from 0. What the filters have dropped has no samples.
    Event<int, std::span<float>> OnFrameReady;

protected:
    void SendAndFilterFrame(int index, std::span<float> samples);

private:
    Ref<VcInputFilter> _optionalFirstInputFilter;
};
