#pragma once
#include <string_view>

// The name of a class without its namespace, also of one that is only declared.
template<class T> constexpr std::string_view TypeName() {
    std::string_view text = __PRETTY_FUNCTION__; // "… [T = Crab]"
    text.remove_prefix(text.find("T = ") + 4);
    text.remove_suffix(1);
    return text.substr(text.rfind(':') + 1);
}
