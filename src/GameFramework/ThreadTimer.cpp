/*
 * Runs the callbacks of AddLoop again and again on one thread, which the first AddLoop starts.
 * `_mutex` guards the list and the ids, and is released before a round of callbacks starts.
 */
#include "GameFramework/ThreadTimer.h"

namespace GameFramework {

uint32_t ThreadTimer::AddLoop(CallBack callback) {
    std::lock_guard lock(_mutex);
    // Ids start at 1.
    _loops.push_back({++_id, std::move(callback)});
    if (!_loopThread.joinable()) _loopThread = std::jthread([this](std::stop_token end) { RunLoops(end); });
    return _id;
}

void ThreadTimer::Remove(uint32_t id) {
    std::lock_guard lock(_mutex);
    std::erase_if(_loops, [id](const ThreadItem& loop) { return loop.id == id; });
}

void ThreadTimer::RunLoops(const std::stop_token& end) {
    static constexpr std::chrono::milliseconds Gap{20};
    while (!end.stop_requested()) {
        auto next = std::chrono::steady_clock::now() + Gap;
        std::unique_lock lock(_mutex);
        std::vector<ThreadItem> running = _loops; // a copy, because callbacks may add and remove loops
        lock.unlock();
        for (const ThreadItem& loop : running) Worker::Do(loop.callback);
        lock.lock();
        // The condition is always false, so this waits until `next` or until a stop is requested.
        // After a round longer than 20 ms, `next` has passed and the next round follows at once.
        _changed.wait_until(lock, end, next, [] { return false; });
    }
}

} // namespace GameFramework
