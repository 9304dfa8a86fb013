#pragma once
#include "engine/core/Worker.h"
#include <string>
#include <vector>

// Stores files one after the other on its own thread. For the sources of this folder only.
class FileWriter {
public:
    struct Job {
        std::string path, content;
        std::function<bool(const std::string&)> isValid; // if set, the previous content is kept as a backup
        std::function<void(const std::string& problem)> onDone; // `problem` is "" when the content is stored
    };

    ~FileWriter(); // stores what is left
    void Add(Job job);
    void Wait();
    // Runs the callbacks of finished jobs, and logs failures of jobs without a callback.
    void Report();

private:
    struct Result {
        std::string problem;
        std::function<void(const std::string& problem)> onDone;
    };
    void WriteNext();

    std::mutex _mutex;
    std::deque<Job> _jobs;
    std::vector<Result> _results;
    Worker _worker; // the last member, so it ends before the others are destroyed
};
