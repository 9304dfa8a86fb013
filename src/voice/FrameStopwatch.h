#pragma once
#include <chrono>
#include <cstdint>
#include <string_view>

// Measures how long some work takes in one frame, in total.
class FrameStopwatch {
public:
    void Start();
    // Logs a warning when the work of this frame has taken longer than allowed; once a frame, unless told otherwise.
    void Stop(float warningMs, std::string_view warningMessage, bool allowMultipleWarningsPerFrame = false);
    // Call this instead of Stop after work that isn't typical, such as a slow first call.
    void Reset() { *this = {}; }

private:
    static constexpr uint64_t None = UINT64_MAX;

    std::chrono::steady_clock::time_point _started;
    std::chrono::duration<float, std::milli> _sum{};
    uint64_t _currentFrame = None, _warningFrame = None;
};
