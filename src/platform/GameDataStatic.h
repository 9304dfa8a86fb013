#pragma once
#include "engine/core/World.h"
#include "engine/storage/SecretFile.h"

ENUM(StatesType, gold, gem, maplevel)

// What this device keeps of its player beside the saves of worlds, in an encrypted file: gold and gems, and whatever else
// has a key of its own there. Gold and gems have nothing to do with the money of a world; the map level is the number of
// the farthest island he has been on.
class GameDataStatic {
public:
    struct SaveFile : SecretFile {
        SaveFile() : SecretFile("effect") {}
    };
    static inline Static<SaveFile> saveFileSettings;

    static int GetPlayerStates(StatesType type); // 0 until there is some
    // Changes are stored at once.
    static void AddPlayerStat(StatesType type, int amount);
    static void ReducePlayerStat(StatesType type, int amount); // as far as there is any
    static void RaisePlayerStat(StatesType type, int to);      // when there is less

    static std::string NewId(); // 32 hexadecimal digits that nothing else will ever have, and nobody guesses
};
