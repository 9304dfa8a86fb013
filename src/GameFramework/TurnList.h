#pragma once
#include <algorithm>
#include <vector>

// Things that are used in turn. Next() returns the one whose turn was longest ago, even if it is still in use.
template<class T> class TurnList : public std::vector<T> {
public:
    T& Next() { return this->at(_turn++ % std::max<size_t>(this->size(), 1)); }

private:
    size_t _turn = 0;
};
