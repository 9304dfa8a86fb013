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
        void (*onFailure)(const std::string& problem) = nullptr;
    };

    ~FileWriter(); // stores what is left
    void Add(Job job);
    void Wait();
    // Calls back for what failed since the last time.
    void Report();

private:
    struct Failure {
        std::string problem;
        void (*onFailure)(const std::string& problem);
    };
    void Run();

    std::mutex _mutex;
    std::condition_variable _changed;
    std::deque<Job> _jobs;
    std::vector<Failure> _failures;
    bool _isWriting = false, _isEnding = false;
    std::thread _thread; // started by the first job
};
