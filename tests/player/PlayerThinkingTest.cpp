#include "player/PlayerThinking.h"
#include "core/GameInfo.h"
#include "core/SaveManager.h"
#include "creatures/Creature.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "player/PlayerTest.h"
#include "player/PlayerVitals.h"

using PlayerThinkingTest = PlayerTest;

static bool IsOnScreen(const std::string& text) {
    return std::ranges::any_of(Scenes::FindAll<Label>(),
                               [&](const Label* label) { return label->Text() == text; });
}

TEST_F(PlayerThinkingTest, TheJournalNamesWhatWasCaughtWhileThePlayerStandsStill) {
    const Creature& first = *GameInfo::GetCreature(0);
    PlayerThinking::ToggleThinkingFromUI();
    EXPECT_FALSE(IsOnScreen(first.GetName()));
    PlayerThinking::ToggleThinkingFromUI();
    SaveManager::IsNewFish(first.ID(), true, false);
    PlayerThinking::ToggleThinkingFromUI();
    EXPECT_TRUE(IsOnScreen(first.GetName()));
    float z = Position().z;
    Stick({0, 1}, 0.5f);
    EXPECT_NEAR(Position().z, z, 0.01f);

    Me().Vitals()->TakeDamage(1000, {}, true);
    game.Run(0.3f);
    EXPECT_FALSE(PlayerThinking::IsThinking) << "the dead have other things to see";
    PlayerThinking::ToggleThinkingFromUI();
    EXPECT_FALSE(PlayerThinking::IsThinking);
}
