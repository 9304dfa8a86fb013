#pragma once
#include "engine/core/Event.h"
#include <span>
#include <vector>

class SoundClip;

// Cuts a recording into frames. The game can't open a microphone; a sound can take its place.
class VcMic {
public:
    explicit VcMic(int samplesPerFrame) : _frame(samplesPerFrame) {}

    void StartRecording(); // only warns that nothing is recorded
    void Record(const SoundClip& standIn);
    void StopRecording() { _recordingClip = nullptr; }

    // Call this in each frame of the game.
    void Update();
    Event<int, std::span<float>> OnFrameReady;

private:
    const SoundClip* _recordingClip = nullptr; // the recording is written into this clip in a loop
    double _startTime = 0;
    int64_t _read = 0; // samples read since _startTime
    int _nextFrameIndex = 0;
    std::vector<float> _frame;
};
