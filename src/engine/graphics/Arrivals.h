#pragma once
// For the sources of this folder only.

#include <deque>
#include <mutex>

// Assets on their way from the threads of loaders to the graphics device, one after the other.
template<class T> class Arrivals {
public:
    void Add(T& asset) { // from any thread; assets stay for ever
        std::lock_guard lock(_mutex);
        _assets.push_back(&asset);
    }
    // The first one, until Done is called; null if there is none.
    T* First() {
        std::lock_guard lock(_mutex);
        return _assets.empty() ? nullptr : _assets.front();
    }
    void Done() {
        std::lock_guard lock(_mutex);
        _assets.pop_front();
    }

private:
    std::mutex _mutex;
    std::deque<T*> _assets;
};
