#pragma once
#include "GameFramework/RingList.h"
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace GameFramework {

// Runs callbacks on threads of its own. These callbacks must not touch the game's objects: they pass their results to
// the game through a MainTimer. All functions may be called from any thread.
//     Timer::Thread().ToThread([&game = Timer::Global()] { game.ToMain([map = DrawMap()] { Show(map); }); });
class ThreadTimer {
public:
    using CallBack = std::function<void()>;

    uint32_t AddLoop(CallBack callback); // runs fifty times a second
    void Remove(uint32_t id);            // a callback that is running still finishes
    void ToThread(CallBack callback);    // runs once; callbacks run one after the other
    void WaitForAll();                   // until all callbacks of ToThread have run

private:
    struct ThreadItem {
        uint32_t id;
        CallBack callback;
    };
    void RunLoops(const std::stop_token& end);
    void RunJobs(const std::stop_token& end);

    std::mutex _mutex;
    std::condition_variable_any _changed;
    uint32_t _id = 0;
    std::vector<ThreadItem> _loops;
    RingList<CallBack> _jobs;
    bool _isWorking = false; // on a job that isn't in _jobs any more
    // Started with the first callback. They are the last members, so they are joined before the others are destroyed.
    std::jthread _loopThread, _jobThread;
};

} // namespace GameFramework
