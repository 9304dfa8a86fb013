#pragma once
#include <algorithm>
#include <string_view>

// Removes the first word and the separators before it from the text, and returns the word; empty at the end.
inline std::string_view TakeWord(std::string_view& text, std::string_view separators = " \n") {
    size_t begin = std::min(text.find_first_not_of(separators), text.size());
    size_t end = std::min(text.find_first_of(separators, begin), text.size());
    std::string_view word = text.substr(begin, end - begin);
    text.remove_prefix(end);
    return word;
}

inline bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t\r\n") == text.npos; }
