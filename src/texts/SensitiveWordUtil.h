#pragma once
#include <string>
#include <string_view>

// Masks words that nobody should have to read, in what players type for others: "***". The list is
// data/Compliance/sensitiveword.txt.
class SensitiveWordUtil {
public:
    // Signs and spaces between, before and after the letters of such a word don't hide it, and are masked with it.
    static std::string ReplaceSensitiveWords(std::string_view text);
};
