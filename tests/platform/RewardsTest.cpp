#include "engine/scene/Frame.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/storage/DataFolder.h"
#include "platform/FallDeathRewardSession.h"
#include "platform/GameDataStatic.h"
#include "platform/GameSceneManager.h"
#include "platform/LevelCheckpointStore.h"
#include "platform/MapSelectProgress.h"
#include "platform/PlayerPrefsUtils.h"
#include "platform/RewardEntryApplier.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <limits>
#include <unistd.h>

namespace {
// Checks that the player's data is still there at the next start.
struct PlayerData : testing::Test {
    std::string folder = testing::TempDir() + "rewards-" + std::to_string(getpid());
    std::optional<World> world;

    PlayerData() { Restart(); }
    ~PlayerData() override {
        world.reset();
        std::filesystem::remove_all(folder);
    }
    void Restart() {
        world.reset();
        world.emplace();
        DataFolder::SetPath(folder);
    }
};
} // namespace

TEST_F(PlayerData, TakesRewardsOfEachType) {
    RewardEntryApplier::Apply({RewardType::Currency, RewardEntryApplier::CurrencyIdGold}, 5);
    RewardEntryApplier::Apply({RewardType::Currency, 9}, 5); // there is no such currency
    RewardEntryApplier::Apply({RewardType::Item, 7}, 3);
    RewardEntryApplier::Apply({RewardType::Item, 7}, -3);
    RewardEntryApplier::Apply({RewardType::Hero, 2}, 1);
    RewardEntryApplier::Apply({}, 1);
    Restart();
    EXPECT_EQ(GameDataStatic::GetPlayerStates(StatesType::gold), 5);
    EXPECT_FALSE(GameDataStatic::TryConsumeConsumable(7, 4));
    EXPECT_TRUE(GameDataStatic::TryConsumeConsumable(7, 3));
    EXPECT_EQ(GameDataStatic::GetConsumableCount(7), 0);
    for (auto [index, isUnlocked] : {std::pair(-1, false), {0, true}, {1, false}, {2, true}})
        EXPECT_EQ(GameDataStatic::GetCharacterUnlocked(index), isUnlocked) << index;
}

TEST_F(PlayerData, KnowsConsumablesOfOlderVersions) {
    GameDataStatic::saveFileSettings->Write("ConsumableInventoryItems", std::vector{5, 5, 7});
    EXPECT_EQ(GameDataStatic::GetConsumableCount(5), 2);
    EXPECT_TRUE(GameDataStatic::TryConsumeConsumable(7, 1));
    Restart();
    EXPECT_EQ(GameDataStatic::GetConsumableCount(5), 2);
    EXPECT_EQ(GameDataStatic::GetConsumableCount(7), 0);
}

TEST_F(PlayerData, KeepsCheckpointsAndMaps) {
    LevelCheckpointStore::SetCheckpoint(1, {{1, 2, 3}, 90, 12.5f, true});
    LevelCheckpointStore::SetCheckpoint(2, {});
    LevelCheckpointStore::ClearCheckpoint(2);
    GameDataStatic::RegisterMapHistoryMaxHeightMeters(1, 99);
    EXPECT_FALSE(MapSelectProgress::IsSecondMapUnlocked());
    GameDataStatic::RegisterMapHistoryMaxHeightMeters(1, 100);
    PlayerPrefsUtils::SetObject("run", LevelCheckpointRecord{.rotationY = 45});
    Restart();
    EXPECT_TRUE(MapSelectProgress::IsSecondMapUnlocked());
    EXPECT_FALSE(LevelCheckpointStore::TryGetCheckpoint(2));
    std::optional<LevelCheckpointRecord> checkpoint = LevelCheckpointStore::TryGetCheckpoint(1);
    ASSERT_TRUE(checkpoint);
    EXPECT_EQ(checkpoint->position, Vec3(1, 2, 3));
    EXPECT_TRUE(checkpoint->startTimeActive);
    EXPECT_EQ(PlayerPrefsUtils::GetObject("run", LevelCheckpointRecord()).rotationY, 45);
    EXPECT_EQ(PlayerPrefsUtils::GetObject("none", LevelCheckpointRecord{.rotationY = 3}).rotationY, 3);
}

TEST(GameSceneManager, BuildsTheChosenMap) {
    struct {
        int map;
        const char *second, *built;
    } cases[] = {{1, "Screens/Text", "CrewMember(Clone)"},
                 {2, "Screens/Text", "Text(Clone)"},
                 {2, "", "CrewMember(Clone)"}};
    for (const auto& [map, second, built] : cases) {
        World world;
        MapSelectProgress::PendingPlayMapId = map;
        auto* scene = Object::Create("Maps")->Add<GameSceneManager>();
        auto set = [scene](const char* field, const char* plan) {
            *GameSceneManager::TypeInfo.FindField(field)->As<Template*>(scene) =
                *plan ? Assets::Load<Template>(plan) : nullptr;
        };
        set("GameScene", "Boat/CrewMember");
        set("GameScene_2", second);
        FrameLoop::Run(0.02f);
        EXPECT_TRUE(Scenes::FindObject(built)) << map << second;
        EXPECT_EQ(GameSessionContext::ActiveLevelId, map);
    }
}

TEST(FallDeathRewardSession, PaysForTheHeight) {
    World world;
    const std::pair<float, int> cases[] = {
        {-5, 0}, {9.99f, 0}, {10.7f, 10}, {2e9f, 99999}, {std::numeric_limits<float>::infinity(), 0}};
    for (auto [height, gold] : cases) {
        FallDeathRewardSession::CaptureDeath(height + 3, 3);
        EXPECT_EQ(FallDeathRewardSession::PendingBaseGold, gold) << height;
        EXPECT_EQ(FallDeathRewardSession::PendingEligibleForSettlement(), gold > 0);
    }
}
