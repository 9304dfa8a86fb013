#include "core/GameInfo.h"
#include "combat/Attachments.h"
#include "core/SaveManager.h"
#include "creatures/Creature.h"
#include "engine/core/Log.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "fishing/BaitInfo.h"
#include "items/AttachmentInfo.h"
#include "support/GameWorld.h"
#include <fstream>
#include <gmock/gmock.h>
#include <set>
#include <unistd.h>

namespace fs = std::filesystem;

TEST(GameInfo, ListsWhatTheGameHas) {
    LogCapture log;
    GameWorld game;
    EXPECT_EQ(log.Text(), "");

    const auto& baits = GameInfo::AllBaits();
    ASSERT_GT(baits.size(), 8u);
    EXPECT_EQ(baits[0]->Name(), "Empty");
    for (size_t i = 1; i < baits.size(); i++) {
        EXPECT_LE(baits[i - 1]->Cost(), baits[i]->Cost()) << baits[i]->Path();
        EXPECT_EQ(GameInfo::GetIndexOfBait(baits[i]), i);
        EXPECT_FALSE(baits[i]->ItemWeights().empty()) << baits[i]->Path();
        for (const ItemInfoWeight& entry : baits[i]->ItemWeights())
            EXPECT_TRUE(GameInfo::IDToItem(entry.ItemToSpawn()->Get<Item>()->ID())) << baits[i]->Path();
    }
    // This bait belongs to a rod and can't be chosen.
    EXPECT_EQ(GameInfo::GetIndexOfBait(Assets::Load<BaitInfo>("Baits/Crab Line")), 255);

    const auto& attachments = GameInfo::AllAttachments();
    ASSERT_GT(attachments.size(), 3u);
    EXPECT_EQ(GameInfo::GetIndexOfAttachment(attachments[3]), 3);
    std::set<const AttachmentInfo*> fitting;
    for (Item* item : GameInfo::GetAllSpawnables()) {
        if (!item->Get<Attachments>()) continue;
        const Attachments& gun = *Instantiate(&item->object)->Get<Attachments>();
        for (const AttachmentInfo* info : attachments)
            if (gun.CanAttach(info)) fitting.insert(info);
    }
    EXPECT_EQ(fitting.size(), attachments.size()) << "each part fits a gun";

    auto place = [](int i) {
        const Creature& creature = *GameInfo::GetCreature(i);
        return std::pair(creature.BossType() != BossType::None, creature.DefaultWorth());
    };
    for (int i = 1; i < GameInfo::AllCreatureCount(); i++) EXPECT_LE(place(i - 1), place(i)) << i;
    EXPECT_EQ(GameInfo::GetCreature(GameInfo::AllCreatureCount()), nullptr);

    Item* rod = GameInfo::GetSpawnable("castrod");
    ASSERT_TRUE(rod);
    EXPECT_EQ(GameInfo::IDToItem(rod->ID()), rod);
    EXPECT_EQ(GameInfo::GetSpawnable("Cast Rod"), nullptr);
    for (const Item* item : GameInfo::GetAllSpawnables())
        EXPECT_NE(item->GetName(), "") << item->object.Name();
}

TEST(GameInfo, FitsItsTexturesToTheScreen) {
    GameWorld game;
    struct {
        float screen;
        int width, height;
    } cases[] = {{1080, 2115, 480}, {2880, 3172, 720}, {8000, 6345, 1440}};
    for (auto [screen, width, height] : cases) {
        Canvas::SetScreenSize({1000, screen});
        Scenes::LoadNow("Game", true);
        EXPECT_EQ(GameInfo::Instance->JournalTexture->Width(), width);
        EXPECT_EQ(GameInfo::Instance->InventoryTexture->Height(), height);
    }
}

TEST(GameInfo, KnowsWhoseJournalIsFull) {
    GameWorld game;
    EXPECT_FALSE(GameInfo::HasKilledAllCreatures(false));
    GameInfo::ToggleAllCreaturesKilled(true, false);
    EXPECT_TRUE(GameInfo::HasKilledAllCreatures(false));
    EXPECT_FALSE(GameInfo::HasKilledAllCreatures(true));
    SaveManager::IsNewFish(GameInfo::GetCreature(0)->ID(), false, false);
    EXPECT_EQ(GameInfo::KilledCreaturesCount(false), GameInfo::AllCreatureCount() - 1);
}

// The game's data, with two files added that use numbers of other files.
TEST(GameInfo, LeavesOutWhatIsThereTwice) {
    std::string data = Assets::Folder(),
                folder = testing::TempDir() + "catalogue-test-" + std::to_string(getpid());
    fs::remove_all(folder);
    fs::create_directories(folder);
    for (const auto& entry : fs::directory_iterator(data))
        if (entry.path().filename() != "Items")
            fs::create_symlink(fs::absolute(entry.path()), folder / entry.path().filename());
    fs::create_directories(folder + "/Items/Other");
    fs::copy(data + "/Items", folder + "/Items", fs::copy_options::recursive);
    // The number 9 belonged to an item that was deleted.
    std::ofstream(folder + "/Items/Retired.json") << "[9]";
    for (auto [file, id] : {std::pair("Other Crab", 101), std::pair("Other/CRAB", 250), std::pair("Heir", 9)})
        std::ofstream(folder + "/Items/" + file + ".object.json")
            << R"({"components": {"Item": {"_id": )" << id << "}}}";

    Assets::SetFolder(folder);
    LogCapture log;
    GameWorld game;
    Assets::SetFolder(data);
    EXPECT_TRUE(log.Contains("Items/Other Crab.object.json: ") &&
                log.Contains("Items/Other/CRAB.object.json: "))
        << log.Text();
    EXPECT_GT(GameInfo::GetAllSpawnables().size(), 40u);
    EXPECT_EQ(GameInfo::IDToItem(250), nullptr);
    EXPECT_EQ(GameInfo::IDToItem(9), nullptr);
    EXPECT_TRUE(log.Contains("such as 16, which is free")) << log.Text();
    fs::remove_all(folder);
}
