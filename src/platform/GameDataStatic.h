#pragma once
#include "engine/core/World.h"
#include "engine/data/Record.h"
#include "engine/storage/SecretFile.h"

ENUM(StatesType, gold, gem, maplevel, stamina)

// How it went on one map.
struct MapHistoryStats {
    RECORD(MapHistoryStats)
    float maxHeightMeters = 0;          // the best so far
    int checkpointSavesUsedThisRun = 0; // since the run began
};

// What this device keeps of its player beside the saves of worlds, in an encrypted file: gold and gems, and whatever else
// has a key of its own there. Gold and gems have nothing to do with the money of a world; the map level is the number of
// the farthest island he has been on.
class GameDataStatic {
public:
    struct SaveFile : SecretFile {
        SaveFile() : SecretFile("effect") {}
    };
    static inline Static<SaveFile> saveFileSettings;

    // Reads the file when the game starts, so that play never waits for it, and stores what a new player has.
    static void Init();

    static int GetPlayerStates(StatesType type); // 0 until there is some; of stamina there are 100
    // Changes are stored at once.
    static void AddPlayerStat(StatesType type, int amount);
    static void ReducePlayerStat(StatesType type, int amount); // as far as there is any
    static void RaisePlayerStat(StatesType type, int to);      // when there is less

    // ---- Characters, by their number from 0. The first one is unlocked from the start. Changes are stored at once.
    static bool GetCharacterUnlocked(int index);
    static void SetCharacterUnlocked(int index, bool isUnlocked);

    // ---- Consumables, by the number of their kind. Changes are stored at once.
    static int GetConsumableCount(int itemId);
    static void AddConsumable(int itemId, int amount);
    static bool TryConsumeConsumable(int itemId, int amount); // all of them; false when there are fewer

    // ---- By the number of the map, which begins with 1. Changes are stored at once.
    static float GetMapHistoryMaxHeightMeters(int mapId);
    static void RegisterMapHistoryMaxHeightMeters(int mapId, float heightMeters); // counts when it is higher
    static int GetCheckpointSavesUsedThisRunForMap(int mapId);
    static void IncrementCheckpointSavesUsedForMap(int mapId);
    static void ResetCheckpointSavesUsedThisRunForMap(int mapId);

    static std::string NewId(); // 32 hexadecimal digits that nothing else will ever have, and nobody guesses
};
