#include "engine/input/Clipboard.h"
#include <SDL.h>
#include <memory>

std::string Clipboard::Get() {
    std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), &SDL_free);
    return text ? text.get() : "";
}

void Clipboard::Set(const std::string& text) { SDL_SetClipboardText(text.c_str()); }
