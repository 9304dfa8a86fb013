#include "boat/Boat.h"
#include "boat/BoatManager.h"
#include "core/GameInfo.h"
#include "core/OnlineIslandManager.h"
#include "core/SaveManager.h"
#include "core/Server.h"
#include "creatures/Creature.h"
#include "engine/core/Format.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "guide/GuideUI.h"
#include "guide/IslandWalkthrough.h"
#include "guide/Tutorial.h"
#include "guide/TutorialManager.h"
#include "items/Item.h"
#include "items/ItemManager.h"
#include "player/Player.h"
#include "player/PlayerCamera.h"
#include "quests/NPC.h"
#include "quests/NPCManager.h"
#include "support/GameWorld.h"
#include "texts/LocalizationManager.h"
#include "world/IslandManager.h"
#include <gtest/gtest.h>

// A new player on the first island.
struct GuideTest : testing::Test {
    GameWorld host;

    void SetUp() override {
        ASSERT_TRUE(SaveManager::CreateServer("New", true, false, Difficulty::Default));
        host.Host();
        ASSERT_TRUE(host.Until([] { return *Player::LocalPlayer && Scenes::Find("Island1"); }));
        host.Run(0.5f);
    }
    int Step() {
        host.Run(0.6f);
        return IslandWalkthrough::Find().step;
    }
};

TEST_F(GuideTest, ShowsTheWayThroughTheFirstIsland) {
    Objective first = IslandWalkthrough::Find();
    EXPECT_EQ(first.step, 0);
    EXPECT_EQ(first.goal, 1);
    ASSERT_TRUE(first.target);
    NPC* keeper = first.target->Get<NPC>();
    ASSERT_TRUE(keeper);

    ASSERT_TRUE(keeper->CompleteQuestForGm(0));
    EXPECT_EQ(Step(), 1);
    Server::Instance->TakeItemFromNpc(*Player::LocalPlayer, keeper->ID());
    EXPECT_EQ(Step(), 2);
    // No place can be shown, as the boss is somewhere in the sea.
    EXPECT_FALSE(IslandWalkthrough::Find().target);
    const Object* hint = Scenes::FindFirst<GuideUI>()->object.Find("Island guide/Hint");
    EXPECT_EQ(hint->Get<Label>()->Text(), LocalizationManager::Text("Island 1 Step 3 Cast"));

    Item* boss = ItemManager::SpawnNewItem(GameInfo::GetSpawnable("spidercrab"),
                                           Player::LocalPlayer->Position() + Vec3::Forward * 8, Quat());
    EXPECT_EQ(Step(), 2);
    boss->Get<Creature>()->ServerChangeHp(boss->Get<Creature>()->Hp(), nullptr);
    // The boss is dead, but its shell isn't there yet: the guide doesn't go back to the first step.
    EXPECT_EQ(Step(), 3);
    host.Run(5);
    Objective shell = IslandWalkthrough::Find();
    ASSERT_TRUE(shell.target);
    EXPECT_EQ(shell.target->Get<Item>()->ID(), GameInfo::GetSpawnable("spidercrabshell")->ID());
    const Object* mark = Scenes::FindFirst<GuideUI>()->object.Find("Marker");
    EXPECT_TRUE(mark->IsActive());
    shell.target->Get<Item>()->DestroyItem(DestroyReason::Immediate);
    host.Run(0.05f);
    EXPECT_FALSE(mark->IsActive()) << "it would stand somewhere in the sea";

    (*BoatManager::Boat)->UnlockBoat();
    EXPECT_EQ(Step(), 5);
    EXPECT_EQ(IslandWalkthrough::Find().target, (*BoatManager::Boat)->VisualBoat());
    EXPECT_TRUE(TutorialManager::Current()); // the lesson waits beside the island's task
    const Object* task = Scenes::FindFirst<GuideUI>()->object.Find("Island guide/Task");
    EXPECT_EQ(task->Get<Label>()->Text(), LocalizationManager::Text("Island 1 Step 6"));

    Player::LocalPlayer->LocalTeleport((*BoatManager::Boat)->DriverPos()->Position(), 0, false);
    host.Run(0.5f);
    Objective onwards = IslandWalkthrough::Find(); // leads to an islander with a task
    EXPECT_TRUE(onwards.leadsOn);
    EXPECT_EQ(onwards.place, IslandManager::GetIslandInfo(1).MainQuestNpcPosition());
}

// Players take dead tunas and whales along to other islands.
TEST_F(GuideTest, OnlyTheIslandsOwnLureCounts) {
    struct {
        uint8_t island;
        const char *foreign, *own;
        int step;
    } cases[] = {{3, "bowheadwhale", "tuna", 1}, {4, "tuna", "bowheadwhale", 3}};
    for (auto& [island, foreign, own, step] : cases) {
        OnlineIslandManager::TpToSpecificIsland(island);
        ASSERT_TRUE(host.Until(
            [] { return Scenes::Find(Format("Island{}", OnlineIslandManager::CurIsland() + 1)); }));
        for (const char* kind : {foreign, own}) {
            Item* lure = ItemManager::SpawnNewItem(
                GameInfo::GetSpawnable(kind), Player::LocalPlayer->Position() + Vec3::Forward * 8, Quat());
            lure->Get<Creature>()->ServerChangeHp(lure->Get<Creature>()->Hp(), nullptr);
            EXPECT_EQ(Step(), kind == own ? step : 0) << kind;
            lure->PickUp(*Player::LocalPlayer, true, true);
            host.Run(0.5f);
            EXPECT_NE(IslandWalkthrough::Find().target, &lure->object) << "nobody looks for what he carries";
        }
        while (!Creature::DeadCreatures->empty()) {
            (*Creature::DeadCreatures)[0]->DestroyItem(DestroyReason::Immediate);
            host.Run(0.1f);
        }
    }
}

TEST_F(GuideTest, NobodyHasToTurnRoundForWhatIsBeforeHisFeet) {
    Object* text = Scenes::FindFirst<GuideUI>()->object.FindBelow("Marker/Plate/Text");
    PlayerCamera& eyes = *Player::LocalPlayer->Camera();
    for (auto [right, up, isBehind] : {std::tuple{0.0f, -88.0f, false}, {180.0f, 88.0f, true}}) {
        eyes.AddTouchLook({right, up});
        host.Run(2);
        ASSERT_TRUE(text->IsActive());
        EXPECT_EQ(text->Get<Label>()->Text().starts_with("转身"), isBehind) << right;
    }
}

TEST_F(GuideTest, TeachesOneThingAfterTheOtherOnce) {
    const Tutorial* first = TutorialManager::Current();
    ASSERT_TRUE(first);
    const Tutorial *second = first->NextTutorial(), *third = second->NextTutorial();
    second->FinishingEvent()(); // too early, so it will still be asked for
    EXPECT_EQ(TutorialManager::Current(), first);
    first->FinishingEvent()();
    EXPECT_EQ(TutorialManager::Current(), second);
    const Object* list = Scenes::FindFirst<TutorialManager>()->object.Find("Lessons");
    EXPECT_EQ(list->Children().size(), 2); // the finished lesson is still praised
    host.Run(4);
    EXPECT_EQ(list->Children().size(), 1);

    second->FinishingEvent()();
    ASSERT_TRUE(third->AsksForRod());
    auto take = [this](const char* kind) {
        Vec3 place = Player::LocalPlayer->Position() + Vec3::Up;
        ItemManager::SpawnNewItem(GameInfo::GetSpawnable(kind), place, Quat())
            ->PickUp(*Player::LocalPlayer, true, true);
        host.Run(0.5f);
    };
    take("shell");
    EXPECT_EQ(TutorialManager::Current(), third);
    take("crankrod");
    EXPECT_EQ(TutorialManager::Current(), third->NextTutorial());

    // Players who come back learn from the beginning, but nobody who has a rod is told to pick one up.
    host.Leave();
    host.Host();
    ASSERT_TRUE(host.Until([] { return *Player::LocalPlayer && Scenes::Find("Island1"); }));
    host.Run(0.5f);
    EXPECT_EQ(TutorialManager::Current(), first);
    first->FinishingEvent()();
    second->FinishingEvent()();
    EXPECT_EQ(TutorialManager::Current(), third->NextTutorial());

    size_t learned = 3;
    while (const Tutorial* step = TutorialManager::Current()) {
        ASSERT_LT(++learned, 20u);
        EXPECT_FALSE(step->TutorialTitle().empty() || step->TutorialDescription().empty());
        step->FinishingEvent()();
    }
    host.Run(0.2f);
    EXPECT_TRUE(Player::LocalPlayer->HasFinishedTutorial());
}
