#pragma once
#include "engine/core/World.h"
#include "engine/data/Record.h"
#include "engine/storage/SecretFile.h"

ENUM(StatesType, gold, gem, maplevel, stamina)

// The player's results on one map.
struct MapHistoryStats {
    RECORD(MapHistoryStats)
    float maxHeightMeters = 0;          // the greatest height so far
    int checkpointSavesUsedThisRun = 0; // in the present run
};

// The player's data on this device that doesn't belong to a world, like gold and gems. It is stored in an encrypted
// file, where other classes can also store values under their own keys. Gold and gems aren't the money of the worlds.
// The map level is for the GameShieldManager; the game leaves it at 0.
class GameDataStatic {
public:
    struct SaveFile : SecretFile {
        SaveFile() : SecretFile("effect") {}
    };
    static inline Static<SaveFile> saveFileSettings;

    // Reads the file when the game starts, so that the game doesn't stop for it later. Creates the file for a new
    // player.
    static void Init();

    static int GetPlayerStates(StatesType type); // a new player has 100 stamina, and 0 of the others
    // Changes are stored at once.
    static void AddPlayerStat(StatesType type, int amount);
    static void ReducePlayerStat(StatesType type, int amount); // not below 0

    // ---- Characters have numbers from 0. Number 0 is unlocked from the start. Changes are stored at once.
    static bool GetCharacterUnlocked(int index);
    static void SetCharacterUnlocked(int index, bool isUnlocked);

    // ---- Each kind of consumable has a number. Changes are stored at once.
    static int GetConsumableCount(int itemId);
    static void AddConsumable(int itemId, int amount);
    // Returns false, and takes none, if there are too few.
    static bool TryConsumeConsumable(int itemId, int amount);

    // ---- Maps have numbers from 1. Changes are stored at once.
    static float GetMapHistoryMaxHeightMeters(int mapId);
    static void RegisterMapHistoryMaxHeightMeters(int mapId, float heightMeters); // only stores a new record
    static int GetCheckpointSavesUsedThisRunForMap(int mapId);
    static void IncrementCheckpointSavesUsedForMap(int mapId);
    static void ResetCheckpointSavesUsedThisRunForMap(int mapId);

    // Returns 32 random hexadecimal digits. They are unique, and nobody can guess them.
    static std::string NewId();
};
