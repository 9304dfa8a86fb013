#pragma once
#include <chrono>
#include <cstdint>
#include <string_view>

// Adds up what some work takes within one frame.
class FrameStopwatch {
public:
    void Start();
    // Warns when the frame's work has taken longer than allowed; once a frame, unless told otherwise.
    void Stop(float warningMs, std::string_view warningMessage, bool allowMultipleWarningsPerFrame = false);
    // In place of Stop for work that says nothing of the rest, such as the first, slow time.
    void Reset() { *this = {}; }

private:
    static constexpr uint64_t None = UINT64_MAX;

    std::chrono::steady_clock::time_point _started;
    std::chrono::duration<float, std::milli> _sum{};
    uint64_t _currentFrame = None, _warningFrame = None;
};
