#include "engine/input/RawInput.h"
#include "engine/scene/Scene.h"
#include "frontend/SkipManager.h"
#include "support/GameWorld.h"
#include <gtest/gtest.h>

TEST(Skip, TakesAHeldKeyAndAListener) {
    GameWorld game;
    auto hold = [&game](float seconds) {
        RawInput::SetKey("space", true);
        game.Run(seconds);
        RawInput::SetKey("space", false);
        game.Run(0.5f);
    };
    hold(1.5f);
    int skipped = 0;
    Component* film = Scenes::FindFirst<SkipManager>();
    SkipManager::OnSkip->Add(film, [&] { skipped++; });
    hold(0.9f);
    EXPECT_EQ(skipped, 0);
    hold(1.1f);
    EXPECT_EQ(skipped, 1);
}
