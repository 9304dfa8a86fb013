#pragma once
#include "engine/scene/Time.h"

// A rest after something that players must see before their next press counts. A press that comes too early begins the
// rest anew, because whoever presses on in haste hasn't looked yet.
class PressRest {
public:
    explicit PressRest(double seconds = 0.5) : _seconds(seconds) {}

    void Begin() { _end = Time::Real() + _seconds; }
    // Call this when something is pressed. Whether that is too early.
    bool Ignores() {
        bool isEarly = Time::Real() < _end;
        if (isEarly) Begin();
        return isEarly;
    }

private:
    double _seconds, _end = 0; // real time
};
