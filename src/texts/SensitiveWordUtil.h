#pragma once
#include <string>
#include <string_view>
#include <vector>

// Finds offensive words in what players type for others. The list is data/Compliance/sensitiveword.txt. Symbols and
// spaces between the letters don't hide a word; they belong to it, also those around it.
class SensitiveWordUtil {
public:
    static std::string ReplaceSensitiveWords(std::string_view text); // masks them: "***"
    // As they were typed, in their order.
    static std::vector<std::string> GetAllSensitiveWords(std::string_view text);
    static bool ContainsSensitiveWord(std::string_view text);
};
