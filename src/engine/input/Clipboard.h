#pragma once
#include <string>

// The text that the system keeps from one program to the next.
class Clipboard {
public:
    static std::string Get();
    static void Set(const std::string& text);
};
