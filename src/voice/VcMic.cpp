#include "voice/VcMic.h"
#include "engine/core/Log.h"
#include "engine/scene/Time.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundDevice.h"

void VcMic::StartRecording() {
    if (!SoundDevice::Microphones().empty()) LogWarning("The microphone does not record for voice chat.");
}

void VcMic::Record(const SoundClip& standIn) {
    _recordingClip = &standIn;
    _startTime = Time::Real();
    _read = 0;
}

void VcMic::Update() {
    if (!_recordingClip) return;
    const SampleBuffer& clip = *_recordingClip->Samples();
    auto written = static_cast<int64_t>((Time::Real() - _startTime) * SampleRate);
    _read = std::max(_read, written - clip.frames); // older samples have been overwritten
    auto count = static_cast<int>(_frame.size());
    for (; _read + count <= written; _read += count) {
        clip.Copy(static_cast<int>(_read % clip.frames), count, 0, true, _frame.data());
        OnFrameReady(_nextFrameIndex++, _frame);
    }
}
