#pragma once
#include "engine/core/World.h"
#include <map>
#include <vector>

// Lends arrays that are needed for a short time, by their exact length. They still contain their last values.
template<class T> class FixedLengthArrayPool {
public:
    static std::vector<T> Rent(size_t length) {
        std::vector<std::vector<T>>& free = (*_pool)[length];
        if (free.empty()) return std::vector<T>(length);
        std::vector<T> array = std::move(free.back());
        free.pop_back();
        return array;
    }
    static void Return(std::vector<T> array) { (*_pool)[array.size()].push_back(std::move(array)); }

private:
    static inline Static<std::map<size_t, std::vector<std::vector<T>>>> _pool;
};
