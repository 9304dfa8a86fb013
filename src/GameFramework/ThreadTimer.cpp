#include "GameFramework/ThreadTimer.h"
#include "engine/scene/Component.h"

namespace GameFramework {

static void RunBeside(const ThreadTimer::CallBack& callback) { RunGuarded(nullptr, "a thread", callback); }

uint32_t ThreadTimer::AddLoop(CallBack callback) {
    std::lock_guard lock(_mutex);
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
        for (const ThreadItem& loop : running) RunBeside(loop.callback);
        lock.lock();
        _changed.wait_until(lock, end, next, [] { return false; });
    }
}

void ThreadTimer::ToThread(CallBack callback) {
    std::lock_guard lock(_mutex);
    _jobs.Set(std::move(callback));
    if (!_jobThread.joinable()) _jobThread = std::jthread([this](std::stop_token end) { RunJobs(end); });
    _changed.notify_all();
}

void ThreadTimer::WaitForAll() {
    std::unique_lock lock(_mutex);
    _changed.wait(lock, [this] { return _jobs.Count() == 0 && !_isWorking; });
}

void ThreadTimer::RunJobs(const std::stop_token& end) {
    std::unique_lock lock(_mutex);
    while (_changed.wait(lock, end, [this] { return _jobs.Count() > 0; }) && !end.stop_requested()) {
        CallBack job = _jobs.Get();
        _isWorking = true;
        lock.unlock();
        RunBeside(job);
        lock.lock();
        _isWorking = false;
        _changed.notify_all();
    }
}

} // namespace GameFramework
