#pragma once
#include "engine/core/Worker.h"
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
    // Runs once; callbacks run one after the other.
    void ToThread(CallBack callback) { _worker.Add(std::move(callback)); }
    void WaitForAll() { _worker.Wait(); } // until all callbacks of ToThread have run

private:
    struct ThreadItem {
        uint32_t id;
        CallBack callback;
    };
    void RunLoops(const std::stop_token& end);

    std::mutex _mutex;
    std::condition_variable_any _changed;
    uint32_t _id = 0;
    std::vector<ThreadItem> _loops;
    // These are the last members, so they end before the others are destroyed.
    std::jthread _loopThread; // started by the first loop
    Worker _worker;
};

} // namespace GameFramework
