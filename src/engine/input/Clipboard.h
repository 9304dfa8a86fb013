#pragma once
#include <string>

// The system's clipboard, for text.
class Clipboard {
public:
    static std::string Get();
    static void Set(const std::string& text);
};
