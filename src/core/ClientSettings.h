#pragma once
#include "engine/core/World.h"

struct ClientSettings {
    // Unlocks what only developers may do. Nothing in the game sets this.
    static inline Static<bool> CheatsEnabled{false};
    static void ToggleCheats(bool to) { CheatsEnabled = to; }
};
