#include "engine/storage/DataFolder.h"
#include "platform/GameDataStatic.h"
#include "support/GameWorld.h"
#include <gtest/gtest.h>
#include <limits>
#include <unistd.h>

TEST(GameDataStatic, IsThereWhenTheServicesStart) {
    GameWorld game;
    EXPECT_TRUE(GameDataStatic::saveFileSettings->Has("PlayerStats"));
    EXPECT_EQ(GameDataStatic::GetPlayerStates(StatesType::stamina), 100);
}

TEST(GameDataStatic, KeepsWhatThePlayerHasForTheNextStart) {
    std::string folder = testing::TempDir() + "purse-" + std::to_string(getpid());
    {
        World world;
        DataFolder::SetPath(folder);
        GameDataStatic::AddPlayerStat(StatesType::gold, 30);
        GameDataStatic::ReducePlayerStat(StatesType::gold, 50);
        GameDataStatic::AddPlayerStat(StatesType::gem, 7);
        GameDataStatic::AddPlayerStat(StatesType::gem, std::numeric_limits<int>::max());
        GameDataStatic::ReducePlayerStat(StatesType::stamina, 30); // of 100
        for (float height : {80.0f, 120.0f, 90.0f, std::nanf("")})
            GameDataStatic::RegisterMapHistoryMaxHeightMeters(1, height);
        GameDataStatic::IncrementCheckpointSavesUsedForMap(1);
        GameDataStatic::IncrementCheckpointSavesUsedForMap(2);
        GameDataStatic::ResetCheckpointSavesUsedThisRunForMap(2);
        GameDataStatic::RegisterMapHistoryMaxHeightMeters(0, 50); // there is no such map
    }
    {
        World world;
        DataFolder::SetPath(folder);
        EXPECT_EQ(GameDataStatic::GetPlayerStates(StatesType::gold), 0);
        EXPECT_EQ(GameDataStatic::GetPlayerStates(StatesType::gem), std::numeric_limits<int>::max());
        EXPECT_EQ(GameDataStatic::GetPlayerStates(StatesType::stamina), 70);
        EXPECT_EQ(GameDataStatic::GetMapHistoryMaxHeightMeters(1), 120);
        EXPECT_EQ(GameDataStatic::GetMapHistoryMaxHeightMeters(0), 0);
        EXPECT_EQ(GameDataStatic::GetCheckpointSavesUsedThisRunForMap(1), 1);
        EXPECT_EQ(GameDataStatic::GetCheckpointSavesUsedThisRunForMap(2), 0);
    }
    std::filesystem::remove_all(folder);
}
