#pragma once
#include <string>

class Browser {
public:
    // Shows a page in the system's browser. Only addresses that begin with "https://" are opened.
    static bool Open(const std::string& address);
    static bool CanOpen(const std::string& address) { return address.starts_with("https://"); }
};
