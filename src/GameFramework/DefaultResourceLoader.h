#pragma once
#include <string_view>

class Template;

namespace GameFramework {

// Finds templates by short names. Returns none, without an error, if there is no such file.
class DefaultResourceLoader {
public:
    static Template* LoadUI(std::string_view path);
    static Template* LoadItem(std::string_view path);
    // Looks for an item first, then for a window.
    static Template* Load(std::string_view path);
};

} // namespace GameFramework
