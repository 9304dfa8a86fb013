#pragma once
#include "GameFramework/MonoSingleton.h"
#include "GameFramework/ThreadTimer.h"

namespace GameFramework {

// Calls functions later. To cancel a call, stop the Routine that is returned. If a callback throws, it isn't called
// again. For calls that should end with an object, use Tween::Delay; for several steps, a Routine.
class Timer : public MonoSingleton<Timer> {
    COMPONENT(Timer, MonoSingleton)
public:
    using CallBack = std::function<void()>;

    static Routine NextFrame(CallBack callback) { return FrameTicker(1, std::move(callback)); }
    static Routine FrameLoop(CallBack callback) { return FrameTicker(Forever, std::move(callback)); }
    static Routine FrameTicker(int times, CallBack callback);
    static Routine After(float seconds, CallBack callback); // seconds of real time
    static Routine TimeLoop(float seconds, CallBack callback);
    // The callback gets the number of calls that are left, this one included.
    static Routine Ticker(float gap, int times, std::function<void(int)> callback);

    // For work that would take longer than a frame.
    static ThreadTimer& Thread() { return Instance()->_thread; }

protected:
    void OnFrame() override { _thread.UpdateMain(); }

private:
    static constexpr int Forever = std::numeric_limits<int>::max();
    template<class Wait> Routine Run(Wait wait, int times, std::function<void(int)> callback);

    ThreadTimer _thread;
};

} // namespace GameFramework
