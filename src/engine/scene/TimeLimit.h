#pragma once
#include "engine/scene/Time.h"
#include <chrono>

// How long a frame may spend on one thing. While time is steady, the limit is never reached, so that each run is the
// same.
class TimeLimit {
public:
    explicit TimeLimit(std::chrono::nanoseconds length) : _end(std::chrono::steady_clock::now() + length) {}
    bool IsReached() const { return !Time::IsSteady() && std::chrono::steady_clock::now() >= _end; }

private:
    std::chrono::steady_clock::time_point _end;
};
