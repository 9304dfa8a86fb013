#include "engine/platform/Browser.h"
#include "engine/core/Log.h"
#include <SDL.h>

bool Browser::Open(const std::string& address) {
    if (!CanOpen(address)) {
        LogWarning("Only https addresses are opened, not \"{}\"", address);
        return false;
    }
    if (SDL_OpenURL(address.c_str()) == 0) return true;
    LogWarning("There is no browser: {}", SDL_GetError());
    return false;
}
