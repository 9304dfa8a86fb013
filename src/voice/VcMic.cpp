#include "voice/VcMic.h"
#include "engine/core/Log.h"
#include "engine/scene/Time.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundDevice.h"
#include <algorithm>
#include <utility>

static bool Has(const std::vector<std::string>& devices, const std::string& device) {
    return std::find(devices.begin(), devices.end(), device) != devices.end();
}

std::vector<std::string> VcMic::Devices() const {
    if (_standIns.empty()) return SoundDevice::Microphones();
    std::vector<std::string> names;
    for (auto& [name, clip] : _standIns) names.push_back(name);
    return names;
}

void VcMic::SetSelectedDevice(const std::string& device) {
    if (std::exchange(_selectedDevice, device) != device && IsRecording()) StartRecording();
}

void VcMic::SetActiveDevice(const std::string& device) {
    if (std::exchange(_activeDevice, device) != device) OnActiveDeviceChanged(device);
}

bool VcMic::StartRecording() {
    StopRecording();
    std::vector<std::string> devices = Devices();
    if (devices.empty()) {
        LogWarning("No microphone for voice chat.");
        return false;
    }
    SetActiveDevice(Has(devices, _selectedDevice) ? _selectedDevice : devices.front());
    auto standIn = _standIns.find(_activeDevice);
    if (standIn == _standIns.end())
        LogWarning("The microphone does not record for voice chat.");
    else if (standIn->second->Samples()->channels != 1)
        LogWarning("Voice chat needs a one-channel microphone.");
    else
        _recordingClip = standIn->second;
    if (!_recordingClip) StopRecording();
    _startTime = Time::Real();
    _read = 0;
    return IsRecording();
}

void VcMic::StopRecording() {
    _recordingClip = nullptr;
    SetActiveDevice("");
}

bool VcMic::ShouldReconnect() const {
    if (!IsRecording()) return true;
    std::vector<std::string> devices = Devices();
    return !Has(devices, _activeDevice) ||
           (_selectedDevice != _activeDevice && Has(devices, _selectedDevice));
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
