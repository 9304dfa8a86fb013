#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"

// What the system tells about the game's window, or about the whole app on a phone. Raised in the first phase of a
// frame:  WindowEvents::OnQuit->Add(this, &Game::Leave);
struct WindowEvents {
    static inline Static<Event<int, int>> OnResize; // new width and height in pixels
    static inline Static<Event<bool>> OnFocus;
    // True when the app goes into the background, false when it comes back.
    static inline Static<Event<bool>> OnPause;
    static inline Static<Event<>> OnQuit;
    // The player wants to go to full screen, or back to a window.
    static inline Static<Event<>> OnFullScreenKey;
};
