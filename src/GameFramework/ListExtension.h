#pragma once
#include "GameFramework/Chance.h"
#include <algorithm>

class ListExtension {
public:
    // The others keep their order. Nothing happens for a place that the list doesn't have.
    template<class List> static void MoveToFirst(List& list, int index) {
        if (index > 0 && index < static_cast<int>(list.size()))
            std::rotate(list.begin(), list.begin() + index, list.begin() + index + 1);
    }

    template<class List> static void Shuffle(List& list) {
        int count = static_cast<int>(list.size());
        for (int i = 0; i < count - 1; i++) std::swap(list[i], list[Chance->Int(i, count)]);
    }
};
