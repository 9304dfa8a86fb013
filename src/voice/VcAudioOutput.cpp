#include "voice/VcAudioOutput.h"
#include "engine/core/Log.h"
#include "voice/FixedLengthArrayPool.h"

FIELDS(VcOutputFilter, _optionalNextOutputFilter)
FIELDS(VcAudioOutput, _optionalFirstOutputFilter)
FIELDS(MulticastVcAudioOutput, _multicastOutputs)

void VcOutputFilter::OnCreate() {
    if (_optionalNextOutputFilter != this) return;
    LogWarning("An output filter was linked to itself; the link is removed.");
    _optionalNextOutputFilter = nullptr;
}

void VcOutputFilter::FilterRecursively(int index, std::span<float> samples, float targetLatency) {
    for (VcOutputFilter* filter = this; filter; filter = filter->_optionalNextOutputFilter.Get())
        if (filter->IsRunning()) filter->Filter(index, samples, targetLatency);
}

void VcAudioOutput::ReceiveAndFilterFrame(int index, std::span<const float> samples, float targetLatency) {
    if (!_optionalFirstOutputFilter || samples.empty()) return ReceiveFrame(index, samples, targetLatency);
    // Filters a copy, because other outputs get the same samples.
    std::vector<float> filtered = FixedLengthArrayPool<float>::Rent(samples.size());
    std::copy(samples.begin(), samples.end(), filtered.begin());
    _optionalFirstOutputFilter->FilterRecursively(index, filtered, targetLatency);
    ReceiveFrame(index, filtered, targetLatency);
    FixedLengthArrayPool<float>::Return(std::move(filtered));
}

void MulticastVcAudioOutput::ReceiveFrame(int index, std::span<const float> samples, float targetLatency) {
    for (const Ref<VcAudioOutput>& output : _multicastOutputs)
        if (output) output->ReceiveAndFilterFrame(index, samples, targetLatency);
}
