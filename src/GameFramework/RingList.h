#pragma once
#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

namespace GameFramework {

// A queue that only allocates while it grows. RingList<int> list(2) has room for 2^2 values at first.
template<class T> class RingList {
public:
    explicit RingList(int exponent = 4) : _list(size_t{1} << exponent) {}

    // False if the queue had to grow.
    bool Set(T item) {
        bool hasRoom = Count() < _list.size();
        if (!hasRoom) Grow();
        At(_list, _wpos++) = std::move(item);
        return hasRoom;
    }
    // Takes the value that has waited longest; a default one if there is none.
    T Get() { return Count() ? std::exchange(At(_list, _rpos++), T()) : T(); }
    uint32_t Count() const { return _wpos - _rpos; }
    void Clean() {
        while (Count()) Get();
    }

private:
    static T& At(std::vector<T>& list, uint32_t position) { return list[position & (list.size() - 1)]; }
    void Grow() {
        std::vector<T> larger(_list.size() * 2);
        for (uint32_t i = _rpos; i != _wpos; i++) At(larger, i) = std::move(At(_list, i));
        _list = std::move(larger);
    }

    std::vector<T> _list;          // its size is a power of two
    uint32_t _rpos = 0, _wpos = 0; // how many values were read and written so far
};

} // namespace GameFramework
