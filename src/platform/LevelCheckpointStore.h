#pragma once
#include "engine/data/Record.h"
#include <optional>

// The place and time from which the player can continue a level.
struct LevelCheckpointRecord {
    RECORD(LevelCheckpointRecord)
    Vec3 position;
    float rotationY = 0;       // degrees
    float elapsedGameTime = 0; // seconds
    bool startTimeActive = false;
};

// Keeps one checkpoint for each level, in the encrypted file of GameDataStatic. Changes are stored at once.
class LevelCheckpointStore {
public:
    static std::optional<LevelCheckpointRecord> TryGetCheckpoint(int levelId);
    static void SetCheckpoint(int levelId, const LevelCheckpointRecord& checkpoint);
    static void ClearCheckpoint(int levelId);
};
