#pragma once
#include "engine/core/Event.h"
#include <map>
#include <span>
#include <string>
#include <vector>

class SoundClip;

// Records from a microphone and cuts the recording into frames. The game can't open a real microphone, so only a sound
// that stands in for one is recorded.
class VcMic {
public:
    explicit VcMic(int samplesPerFrame) : _frame(samplesPerFrame) {}

    // As long as there are stand-ins, real microphones count as unplugged.
    void PlugIn(const std::string& name, const SoundClip& standIn) { _standIns[name] = &standIn; }
    void Unplug(const std::string& name) { _standIns.erase(name); }
    std::vector<std::string> Devices() const;

    // Recording moves to the selected device as soon as that is plugged in; until then, it uses another one.
    void SetSelectedDevice(const std::string& device);
    // Returns false, and logs why, if nothing can be recorded.
    bool StartRecording();
    void StopRecording();
    bool IsRecording() const { return _recordingClip; }
    bool ShouldReconnect() const;
    Event<const std::string&> OnActiveDeviceChanged; // "" for none

    // Call this in each frame of the game.
    void Update();
    Event<int, std::span<float>> OnFrameReady;

private:
    void SetActiveDevice(const std::string& device);

    std::map<std::string, const SoundClip*> _standIns;
    std::string _selectedDevice, _activeDevice; // "" for none
    const SoundClip* _recordingClip = nullptr;  // the recording is written into this clip in a loop
    double _startTime = 0;
    int64_t _read = 0; // samples read since _startTime
    int _nextFrameIndex = 0;
    std::vector<float> _frame;
};
