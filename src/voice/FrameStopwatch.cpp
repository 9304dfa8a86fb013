#include "voice/FrameStopwatch.h"
#include "engine/core/Log.h"
#include "engine/scene/Time.h"

void FrameStopwatch::Start() {
    if (_currentFrame != Time::Frame()) _sum = {};
    _currentFrame = Time::Frame();
    _started = std::chrono::steady_clock::now();
}

void FrameStopwatch::Stop(float warningMs, std::string_view warningMessage,
                          bool allowMultipleWarningsPerFrame) {
    _sum += std::chrono::steady_clock::now() - _started;
    if (_sum.count() < warningMs) return;
    if (_currentFrame == _warningFrame && !allowMultipleWarningsPerFrame) return;
    _warningFrame = _currentFrame;
    LogWarning("{}", warningMessage);
}
