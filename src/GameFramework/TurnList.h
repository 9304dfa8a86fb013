#pragma once
#include <algorithm>
#include <vector>

// Things that are used in turn: the next one is the one whose last turn was longest ago, whatever it is still doing.
template<class T> class TurnList : public std::vector<T> {
public:
    T& Next() { return this->at(_turn++ % std::max<size_t>(this->size(), 1)); }

private:
    size_t _turn = 0;
};
