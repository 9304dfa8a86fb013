#pragma once
#include "GameFramework/NewTimerTick.h"
#include <array>
#include <mutex>
#include <vector>

namespace GameFramework {

// Makes calls later, in the game's thread:
//     _alarm = Timer::Global().After(2, [self = Ref(this)] { if (self) self->Ring(); });
//     Timer::Global().Remove(_alarm);
// Each call has a number for Remove. Calls that are added while others are made wait for the next frame, except those of
// After(0, …). A call that throws isn't made again.
class MainTimer {
public:
    using CallBack = std::function<void()>;
    using CountingCallBack = std::function<void(int)>;

    uint32_t NextFrame(CallBack callback);
    uint32_t FrameLoop(CallBack callback); // in each frame
    uint32_t FrameTicker(int times, CallBack callback);
    uint32_t After(float seconds, CallBack callback); // seconds of real time
    // These follow the game's time. A call is made at most once in a frame, however long the frame takes.
    uint32_t TimeLoop(float duration, CallBack callback);
    // The callback gets the number of calls that are left, this one included.
    uint32_t Ticker(float gap, int times, CountingCallBack callback);

    bool Remove(uint32_t id); // false if there is no such call any more
    void Clean();             // removes all calls but those of TimeLoop

    // May be called from any thread. The call is made once, in the next frame.
    void ToMain(CallBack callback);

    void Update(); // called once a frame

private:
    // The last byte of a call's number is its kind, so no number is 0.
    enum Kind : uint32_t { EachFrame = 1, Once, SomeFrames, Delayed, SomeTimes, EachTime = 7, Kinds };
    struct Call {
        uint32_t id = 0; // 0 once the call has been removed
        int times = 1;   // 0: without end
        float gap = 0;   // seconds
        double nextTime = 0;
        CountingCallBack callback;
    };
    using Calls = std::vector<Call>;

    uint32_t Add(Kind kind, int times, float gap, CountingCallBack callback);
    static void Run(Calls& calls, double now);
    void RunDelayed();
    void UpdateMain();

    std::array<Calls, Kinds> _calls; // the delayed ones are sorted: the next one is the last
    uint32_t _count = 0;             // how many calls were added so far

    std::mutex _mutex; // for _fromThreads
    NewTimerTick _fromThreads, _handedOver;
};

} // namespace GameFramework
