#pragma once
#include <string>
#include <string_view>

// Masks offensive words in what players type for others: "***". The list is data/Compliance/sensitiveword.txt.
class SensitiveWordUtil {
public:
    // Symbols and spaces between the letters don't hide a word, and are masked with it, also those around it.
    static std::string ReplaceSensitiveWords(std::string_view text);
};
