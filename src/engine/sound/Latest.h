#pragma once
#include <atomic>

// Passes a value from one thread to another. Neither ever waits: the reader gets the newest value that is complete.
template<class T> class Latest {
public:
    void Write(const T& value) {
        _values[_written] = value;
        _written = _waiting.exchange(_written | Fresh, std::memory_order_acq_rel) & ~Fresh;
    }
    const T& Read() {
        if (_waiting.load(std::memory_order_relaxed) & Fresh)
            _read = _waiting.exchange(_read, std::memory_order_acq_rel) & ~Fresh;
        return _values[_read];
    }

private:
    static constexpr int Fresh = 4;
    T _values[3] = {};
    int _written = 0, _read = 1;
    std::atomic<int> _waiting = 2;
};
