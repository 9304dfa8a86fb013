#pragma once
#include "engine/core/World.h"

// Whether the local player has paused. The pause screen sets this (frontend/PauseManager.h); the game only reads it.
struct Pause {
    static inline Static<bool> IsPaused{false};
};
