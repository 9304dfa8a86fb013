#include "voice/VcAudioInput.h"
#include "voice/VcInputFilter.h"

FIELDS(VcAudioInput, _optionalFirstInputFilter)

void VcAudioInput::SendAndFilterFrame(int index, std::span<float> samples) {
    if (_optionalFirstInputFilter) _optionalFirstInputFilter->FilterRecursively(index, samples);
    OnFrameReady(index, samples);
}
