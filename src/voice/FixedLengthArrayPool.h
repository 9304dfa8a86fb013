#pragma once
#include <map>
#include <mutex>
#include <vector>

// Lends arrays that are needed for a short time, by their exact length. They still contain their last values. Every
// thread may use it; that's why the pool isn't a Static, which belongs to the main thread.
template<class T> class FixedLengthArrayPool {
public:
    static std::vector<T> Rent(size_t length) {
        {
            std::lock_guard lock(poolLock);
            std::vector<std::vector<T>>& free = pool[length];
            if (!free.empty()) {
                std::vector<T> array = std::move(free.back());
                free.pop_back();
                return array;
            }
        }
        return std::vector<T>(length);
    }
    static void Return(std::vector<T> array) {
        if (array.empty()) return;
        std::lock_guard lock(poolLock);
        pool[array.size()].push_back(std::move(array));
    }

private:
    static inline std::mutex poolLock;
    static inline std::map<size_t, std::vector<std::vector<T>>> pool;
};
