#pragma once
#include "engine/sound/WavFile.h"
#include <atomic>
#include <memory>

// Saves the sound that the mixer's thread plays. That thread only copies its samples to memory; the game's thread
// writes the file.
class SoundRecorder {
public:
    // False when the file can't be written.
    bool Begin(const std::string& path, float seconds);
    bool IsRecording() const { return _wanted.load(std::memory_order_acquire) > 0; }
    // Called by the mixer's thread.
    void Take(const float* stereo, int frames);
    // Called once a frame by the game.
    void Save();

private:
    // In frames. These 2.7 seconds bridge a time in which the game stands still.
    static constexpr uint32_t Capacity = 1 << 17;

    std::unique_ptr<float[]> _frames;
    std::atomic<uint32_t> _taken = 0, _saved = 0;
    std::atomic<int64_t> _wanted = 0; // frames still to be saved
    WavFile _file;
    std::string _path;
};
