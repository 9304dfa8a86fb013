#pragma once
#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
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
    void Run();

    std::mutex _mutex;
    std::condition_variable _changed;
    std::deque<Job> _jobs;
    std::vector<Result> _results;
    bool _isWriting = false, _isEnding = false;
    std::thread _thread; // started by the first job
};
