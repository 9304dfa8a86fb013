#pragma once
#include "engine/core/World.h"
#include <string_view>

class Object;

namespace GameFramework {

// Hints for developers who build windows. Silent unless `Log::Enable = true`; errors go to engine/core/Log.h, which is
// never silent.
class Log {
public:
    static inline Static<bool> Enable;

    static void D(std::string_view message, const Object* context = nullptr);
    static void W(std::string_view message);
    static void E(std::string_view message);
};

} // namespace GameFramework
