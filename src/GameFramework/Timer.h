#pragma once
#include "GameFramework/MonoSingleton.h"

namespace GameFramework {

// Calls back later, for code that has no object of its own; what has one writes a Routine, or a Tween::Delay, which end with
// it. What these return can be stopped. A callback that fails was the last one.
class Timer : public MonoSingleton<Timer> {
    COMPONENT(Timer, MonoSingleton)
public:
    using CallBack = std::function<void()>;

    static Routine NextFrame(CallBack callback) { return FrameTicker(1, std::move(callback)); }
    static Routine FrameLoop(CallBack callback) { return FrameTicker(Forever, std::move(callback)); }
    static Routine FrameTicker(int times, CallBack callback);
    static Routine After(float seconds, CallBack callback); // by the clock on the wall
    static Routine TimeLoop(float seconds, CallBack callback);
    // With the number of times that are left, this one included.
    static Routine Ticker(float gap, int times, std::function<void(int)> callback);

private:
    static constexpr int Forever = std::numeric_limits<int>::max();
    template<class Wait> Routine Run(Wait wait, int times, std::function<void(int)> callback);
};

} // namespace GameFramework
