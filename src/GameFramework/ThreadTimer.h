#pragma once
#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace GameFramework {

// Calls back on threads of its own, beside the game. What runs there may touch nothing of the game: it hands over what
// it has found with ToMain. All may be called from any thread.
class ThreadTimer {
public:
    using CallBack = std::function<void()>;

    uint32_t AddLoop(CallBack callback); // fifty times a second
    void Remove(uint32_t id);            // one that is just being called back still finishes
    void ToThread(CallBack callback);    // once; one after the other, however long they take
    void ToMain(CallBack callback);      // in the game's next frame

    void UpdateMain(); // once a frame, by the game's thread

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
    std::deque<CallBack> _jobs;
    std::vector<CallBack> _forMain;
    // Started when there is something to do. The last, for they use all of the above, and end with this.
    std::jthread _loopThread, _jobThread;
};

} // namespace GameFramework
