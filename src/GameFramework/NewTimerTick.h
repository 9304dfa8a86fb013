#pragma once
#include "GameFramework/RingList.h"
#include <functional>

namespace GameFramework {

// Calls that are made in the next frame, in their order. MainTimer::NextFrame is for calls that can be removed again.
class NewTimerTick {
public:
    bool NextFrame(std::function<void()> func) { return _nextFrame.Set(std::move(func)); }
    void Update(); // what is added meanwhile waits for the next time

private:
    RingList<std::function<void()>> _nextFrame{8};
};

} // namespace GameFramework
