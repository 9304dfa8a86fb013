#pragma once
#include <atomic>
#include <thread>
#include <vector>

// Calls `work(i)` for each i below `count`, shared out among this thread and some more, and waits for all of them.
template<class Work> void InParallel(int count, unsigned threads, Work work) {
    std::atomic<int> next = 0;
    auto takePart = [&] {
        for (int i; (i = next++) < count;) work(i);
    };
    std::vector<std::jthread> helpers;
    for (unsigned i = 1; i < threads; i++) helpers.emplace_back(takePart);
    takePart();
}
