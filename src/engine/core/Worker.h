#pragma once
#include "engine/core/Log.h"
#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

// Does jobs one after the other on a thread of its own, which starts with the first job. All functions may be called
// from any thread. When a worker is destroyed, it finishes the present job and drops those that wait.
class Worker {
public:
    using Job = std::function<void()>;

    // Does a job on this thread. When the job throws, the failure is logged, and the program goes on.
    static void Do(const Job& job) {
        try {
            job();
        } catch (const std::exception& problem) {
            LogError("A job on another thread failed: {}", problem.what());
        }
    }

    void Add(Job job) {
        std::lock_guard lock(_mutex);
        _jobs.push_back(std::move(job));
        if (!_thread.joinable()) _thread = std::jthread([this](const std::stop_token& end) { Run(end); });
        _changed.notify_all();
    }
    // Until all jobs are done.
    void Wait() {
        std::unique_lock lock(_mutex);
        _changed.wait(lock, [this] { return _jobs.empty() && !_isWorking; });
    }

private:
    void Run(const std::stop_token& end) {
        std::unique_lock lock(_mutex);
        while (_changed.wait(lock, end, [this] { return !_jobs.empty(); }) && !end.stop_requested()) {
            Job job = std::move(_jobs.front());
            _jobs.pop_front();
            _isWorking = true;
            lock.unlock();
            Do(job);
            job = nullptr; // what it holds is freed here, not under the lock
            lock.lock();
            _isWorking = false;
            _changed.notify_all();
        }
    }

    std::mutex _mutex;
    std::condition_variable_any _changed;
    std::deque<Job> _jobs;
    bool _isWorking = false;
    std::jthread _thread; // the last member, so it ends before the others are destroyed
};
