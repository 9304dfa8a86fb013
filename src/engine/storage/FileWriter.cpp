#include "engine/storage/FileWriter.h"
#include "engine/core/Log.h"
#include "engine/storage/WholeFile.h"

FileWriter::~FileWriter() {
    {
        std::lock_guard lock(_mutex);
        _isEnding = true;
    }
    _changed.notify_all();
    if (_thread.joinable()) _thread.join();
    Report();
}

void FileWriter::Add(Job job) {
    std::lock_guard lock(_mutex);
    auto same = std::find_if(_jobs.begin(), _jobs.end(),
                             [&](const Job& waiting) { return waiting.path == job.path; });
    if (same == _jobs.end()) {
        _jobs.push_back(std::move(job));
    } else {
        if (same->onDone)
            job.onDone = [first = std::move(same->onDone), then = std::move(job.onDone)](auto& problem) {
                first(problem);
                if (then) then(problem);
            };
        *same = std::move(job);
    }
    if (!_thread.joinable()) _thread = std::thread(&FileWriter::Run, this);
    _changed.notify_all();
}

void FileWriter::Wait() {
    std::unique_lock lock(_mutex);
    _changed.wait(lock, [this] { return _jobs.empty() && !_isWriting; });
}

void FileWriter::Report() {
    std::vector<Result> results;
    {
        std::lock_guard lock(_mutex);
        results.swap(_results);
    }
    for (const auto& [problem, onDone] : results)
        if (onDone)
            onDone(problem);
        else if (!problem.empty())
            LogError("A file could not be written. {}", problem);
}

void FileWriter::Run() {
    std::unique_lock lock(_mutex);
    while (true) {
        _changed.wait(lock, [this] { return !_jobs.empty() || _isEnding; });
        if (_jobs.empty()) return;
        Job job = std::move(_jobs.front());
        _jobs.pop_front();
        _isWriting = true;
        lock.unlock();
        std::string problem;
        try {
            ReplaceFile(job.path, job.content, job.isValid);
        } catch (const std::exception& exception) {
            problem = exception.what();
        }
        lock.lock();
        _results.push_back({std::move(problem), std::move(job.onDone)});
        _isWriting = false;
        _changed.notify_all();
    }
}
