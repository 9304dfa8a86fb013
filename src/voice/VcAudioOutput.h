#pragma once
#include "engine/scene/Component.h"
#include <span>
#include <vector>

// Changes a voice before one output plays it. Filters form a chain; those that aren't running are skipped.
class VcOutputFilter : public Component {
    COMPONENT(VcOutputFilter, Component)
public:
    void FilterRecursively(int index, std::span<float> samples, float targetLatency);

protected:
    void OnCreate() override;
    virtual void Filter(int index, std::span<float> samples, float targetLatency) = 0;

private:
    Ref<VcOutputFilter> _optionalNextOutputFilter;
};

// Plays a player's voice for a listener.
class VcAudioOutput : public Component {
    COMPONENT(VcAudioOutput, Component)
public:
    // No samples for silence. `targetLatency` is how many seconds the sound should be behind the newest frame.
    void ReceiveAndFilterFrame(int index, std::span<const float> samples, float targetLatency);

protected:
    virtual void ReceiveFrame(int index, std::span<const float> samples, float targetLatency) = 0;

private:
    Ref<VcOutputFilter> _optionalFirstOutputFilter;
};

// Sends the voice to several outputs at once.
class MulticastVcAudioOutput : public VcAudioOutput {
    COMPONENT(MulticastVcAudioOutput, VcAudioOutput)
protected:
    void ReceiveFrame(int index, std::span<const float> samples, float targetLatency) override;

private:
    std::vector<Ref<VcAudioOutput>> _multicastOutputs;
};
