#include "engine/storage/FileWriter.h"
#include "engine/core/Log.h"
#include "engine/storage/WholeFile.h"

FileWriter::~FileWriter() {
    Wait();
    Report();
}

void FileWriter::Add(Job job) {
    std::lock_guard lock(_mutex);
    auto same = std::find_if(_jobs.begin(), _jobs.end(),
                             [&](const Job& waiting) { return waiting.path == job.path; });
    if (same == _jobs.end()) {
        _jobs.push_back(std::move(job));
        _worker.Add([this] { WriteNext(); });
    } else {
        if (same->onDone)
            job.onDone = [first = std::move(same->onDone), then = std::move(job.onDone)](auto& problem) {
                first(problem);
                if (then) then(problem);
            };
        *same = std::move(job);
    }
}

void FileWriter::Wait() { _worker.Wait(); }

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

void FileWriter::WriteNext() {
    std::unique_lock lock(_mutex);
    Job job = std::move(_jobs.front());
    _jobs.pop_front();
    lock.unlock();
    std::string problem;
    try {
        ReplaceFile(job.path, job.content, job.isValid);
    } catch (const std::exception& exception) {
        problem = exception.what();
    }
    lock.lock();
    _results.push_back({std::move(problem), std::move(job.onDone)});
}
