#pragma once
#include "GameFramework/Chance.h"
#include <algorithm>

class ListExtension {
public:
    // Also works if there is no list.
    template<class List> static bool IsEmpty(const List* list) { return !list || list->empty(); }
    template<class List> static bool IsNotEmpty(const List* list) { return !IsEmpty(list); }

    // The other elements keep their order. Does nothing if the index is out of range.
    template<class List> static void MoveToFirst(List& list, int index) {
        if (index > 0 && index < static_cast<int>(list.size()))
            std::rotate(list.begin(), list.begin() + index, list.begin() + index + 1);
    }

    // Throws if an index is out of range; then the list is unchanged.
    template<class List> static void Swap(List& list, size_t i, size_t j) {
        if (i != j) std::swap(list.at(i), list.at(j));
    }

    template<class List> static void Shuffle(List& list) {
        int count = static_cast<int>(list.size());
        for (int i = 0; i < count - 1; i++) Swap(list, i, Chance->Int(i, count));
    }
};
