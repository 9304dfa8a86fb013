#include "engine/storage/DataFolder.h"
#include "platform/GameDataStatic.h"
#include <gtest/gtest.h>
#include <limits>
#include <unistd.h>

TEST(GameDataStatic, KeepsGoldAndGemsForTheNextStart) {
    std::string folder = testing::TempDir() + "purse-" + std::to_string(getpid());
    {
        World world;
        DataFolder::SetPath(folder);
        GameDataStatic::AddPlayerStat(StatesType::gold, 30);
        GameDataStatic::ReducePlayerStat(StatesType::gold, 50);
        GameDataStatic::AddPlayerStat(StatesType::gem, 7);
        GameDataStatic::AddPlayerStat(StatesType::gem, std::numeric_limits<int>::max());
    }
    {
        World world;
        DataFolder::SetPath(folder);
        EXPECT_EQ(GameDataStatic::GetPlayerStates(StatesType::gold), 0);
        EXPECT_EQ(GameDataStatic::GetPlayerStates(StatesType::gem), std::numeric_limits<int>::max());
    }
    std::filesystem::remove_all(folder);
}
