#include "platform/LevelCheckpointStore.h"
#include "engine/data/MapValue.h"
#include "platform/GameDataStatic.h"

FIELDS(LevelCheckpointRecord, position, rotationY, elapsedGameTime, startTimeActive)

static constexpr std::string_view CheckpointsKey = "LevelCheckpoints_v2";

using Checkpoints = std::map<std::string, LevelCheckpointRecord>;

static Static<Checkpoints> checkpoints([] {
    Checkpoints stored;
    GameDataStatic::saveFileSettings->Read(CheckpointsKey, stored);
    return stored;
});

static void StoreCheckpoints() { GameDataStatic::saveFileSettings->Write(CheckpointsKey, *checkpoints); }

std::optional<LevelCheckpointRecord> LevelCheckpointStore::TryGetCheckpoint(int levelId) {
    auto checkpoint = checkpoints->find(std::to_string(levelId));
    return checkpoint == checkpoints->end() ? std::nullopt : std::optional(checkpoint->second);
}

void LevelCheckpointStore::SetCheckpoint(int levelId, const LevelCheckpointRecord& checkpoint) {
    (*checkpoints)[std::to_string(levelId)] = checkpoint;
    StoreCheckpoints();
}

void LevelCheckpointStore::ClearCheckpoint(int levelId) {
    if (checkpoints->erase(std::to_string(levelId))) StoreCheckpoints();
}
