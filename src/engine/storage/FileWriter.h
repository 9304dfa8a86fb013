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
        std::function<bool(const std::string&)> isValid; // given when the previous content is to be kept
        std::function<void(const std::string& problem)> onDone; // "" when the content is stored
    };

    ~FileWriter(); // stores what is left
    void Add(Job job);
    void Wait();
    // Calls back for what was done since the last time, and logs failures that nobody else is told of.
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
