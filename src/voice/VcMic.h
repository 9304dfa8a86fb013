#pragma once
#include "engine/core/Event.h"
#include <span>
#include <vector>

class SoundClip;

// Cuts what a microphone records into frames. The game opens none; a sound can stand in for it.
class VcMic {
public:
    explicit VcMic(int samplesPerFrame) : _frame(samplesPerFrame) {}

    void StartRecording(); // tells that it doesn't
    void Record(const SoundClip& standIn);
    void StopRecording() { _recordingClip = nullptr; }

    // Once a frame of the game.
    void Update();
    Event<int, std::span<float>> OnFrameReady;

private:
    const SoundClip* _recordingClip = nullptr; // what is recorded goes round and round in it
    double _startTime = 0;
    int64_t _read = 0; // samples since then
    int _nextFrameIndex = 0;
    std::vector<float> _frame;
};
