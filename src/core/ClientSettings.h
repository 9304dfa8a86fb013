#pragma once
#include "engine/core/World.h"

struct ClientSettings {
    // Opens what only developers may do. Nothing in the game sets it.
    static inline Static<bool> CheatsEnabled{false};
};
