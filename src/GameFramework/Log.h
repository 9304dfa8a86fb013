#pragma once
#include "engine/core/World.h"
#include <string_view>

class Object;

namespace GameFramework {

// What the toolbox tells whoever builds windows with it. Silent unless `Log::Enable = true`; what went wrong belongs in
// engine/core/Log.h, which always speaks.
class Log {
public:
    static inline Static<bool> Enable;

    static void D(std::string_view message, const Object* context = nullptr);
    static void W(std::string_view message);
    static void E(std::string_view message);
};

} // namespace GameFramework
