#pragma once
#include <string_view>

class Template;

namespace GameFramework {

// Finds templates by short names; none, silently, when there is no such file.
class DefaultResourceLoader {
public:
    static Template* LoadUI(std::string_view path);
    static Template* LoadItem(std::string_view path);
    // An item, else a window of that name.
    static Template* Load(std::string_view path);
};

} // namespace GameFramework
