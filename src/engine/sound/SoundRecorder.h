#pragma once
#include "engine/sound/WavFile.h"
#include <atomic>
#include <memory>

// Saves what the mixer's thread plays. That thread only leaves its samples here; the game writes them to the file.
class SoundRecorder {
public:
    // False when the file can't be written.
    bool Begin(const std::string& path, float seconds);
    bool IsRecording() const { return _wanted.load(std::memory_order_acquire) > 0; }
    // For the mixer.
    void Take(const float* stereo, int frames);
    // Once a frame, for the game.
    void Save();

private:
    // In frames: 2.7 seconds, should the game stand still for a while.
    static constexpr uint32_t Capacity = 1 << 17;

    std::unique_ptr<float[]> _frames;
    std::atomic<uint32_t> _taken = 0, _saved = 0;
    std::atomic<int64_t> _wanted = 0; // frames still to be saved
    WavFile _file;
    std::string _path;
};
