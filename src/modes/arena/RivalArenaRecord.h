#pragma once
#include "engine/core/World.h"
#include "engine/data/Record.h"

// What the player has done in the arena so far. Stored on this device.
struct RivalArenaRecord {
    RECORD(RivalArenaRecord)
    int matches = 0, wins = 0;
    int kills = 0, deaths = 0;

    static inline Static<RivalArenaRecord> Current;
    static void Load();
    static void Flush(); // stores the record; called after each change
};
