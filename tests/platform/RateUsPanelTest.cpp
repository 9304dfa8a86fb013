#include "engine/input/RawInput.h"
#include "engine/scene/Scene.h"
#include "engine/storage/Preferences.h"
#include "engine/ui/Control.h"
#include "frontend/PauseManager.h"
#include "support/GameWorld.h"
#include <gtest/gtest.h>

TEST(RateUsPanelUI, RemembersHowManyStarsWereChosen) {
    GameWorld game;
    Object& window = *Scenes::FindObject("MainMenu")->Find("Panels/Rating/Dialog/Window");
    auto click = [&](const char* path) { window.Find(path)->Get<Button>()->Click(); };
    click("Buttons/Confirm");
    EXPECT_FALSE(Preferences::Has("rate.selectedStars"));
    click("Stars/5");
    click("Stars/3");
    click("Buttons/Confirm");
    EXPECT_EQ(Preferences::GetInt("rate.selectedStars", 0), 3);
}

TEST(RateUsPanelUI, ClosesLikeOtherPanelsOfTheMenu) {
    GameWorld game;
    game.Run(0.1f);
    Object& dialog = *Scenes::FindObject("MainMenu")->Find("Panels/Rating/Dialog");
    dialog.SetActive(true);
    RawInput::SetKey("escape", true);
    game.Run(0.1f);
    EXPECT_FALSE(dialog.IsActive());
    EXPECT_FALSE(PauseManager::IsPaused);
}
