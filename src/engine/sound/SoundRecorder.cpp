/*
 * Passes stereo frames from one thread to another through a ring in memory, and from there to a
 * WAV file. Take moves _taken forward and Save moves _saved; their difference is the number of
 * frames that wait.
 */
#include "engine/sound/SoundRecorder.h"
#include "engine/core/Log.h"
#include "engine/sound/SampleBuffer.h"
#include <algorithm>

bool SoundRecorder::Begin(const std::string& path, float seconds) {
    _wanted = 0;
    _file.Close();
    if (!_file.Open(path)) return false;
    _path = path;
    if (!_frames) _frames = std::make_unique<float[]>(size_t{Capacity} * 2);
    _saved = _taken.load();
    // Stored last: once Take sees it above 0, it also sees the buffer and the emptied ring.
    _wanted.store(static_cast<int64_t>(double{seconds} * SampleRate), std::memory_order_release);
    return true;
}

void SoundRecorder::Take(const float* stereo, int frames) {
    if (!IsRecording()) return;
    uint32_t taken = _taken.load(std::memory_order_relaxed);
    // The counters run on past Capacity and may wrap, as their difference stays right. Frames
    // without room are dropped.
    uint32_t room = Capacity - (taken - _saved.load(std::memory_order_acquire));
    for (int i = 0; i < std::min(frames, static_cast<int>(room)); i++, taken++)
        std::copy_n(stereo + i * 2, 2, &_frames[size_t{taken % Capacity} * 2]);
    _taken.store(taken, std::memory_order_release);
}

void SoundRecorder::Save() {
    if (!IsRecording()) return;
    uint32_t taken = _taken.load(std::memory_order_acquire), saved = _saved.load(std::memory_order_relaxed);
    while (saved != taken && _wanted > 0) {
        uint32_t at = saved % Capacity;
        // A run stops at the end of the ring: 100 frames that wait at 131000 are written as 72 and
        // 28.
        auto run = static_cast<uint32_t>(std::min<int64_t>(_wanted, std::min(taken - saved, Capacity - at)));
        _file.Append({&_frames[size_t{at} * 2], size_t{run} * 2});
        saved += run;
        _wanted -= run;
    }
    _saved.store(saved, std::memory_order_release);
    if (_wanted == 0 && !_file.Close()) LogError("{}: the recording couldn't be written", _path);
}
