#pragma once
#include <algorithm>

// What code has given numbers to: the calls or the values of a component.
struct NumberedList {
    // Adds an entry at the end. If its number is taken, it is left out, and the next free number is returned; 0 if not.
    template<class Entry> static int Add(Entry*& first, Entry& entry) {
        Entry** end = &first;
        bool isTaken = false;
        int highest = entry._id;
        for (; *end; end = &(*end)->_next) {
            isTaken |= (*end)->_id == entry._id;
            highest = std::max<int>(highest, (*end)->_id);
        }
        if (isTaken) return highest + 1;
        *end = &entry;
        return 0;
    }
};
