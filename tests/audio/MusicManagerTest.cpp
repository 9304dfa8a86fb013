#include "audio/MusicManager.h"
#include "engine/scene/Scene.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/SoundClip.h"
#include "support/GameWorld.h"
#include <gtest/gtest.h>

// Any sound can be played like music; these take no time to make.
static constexpr std::string_view Calm = "Win", Wild = "Error", Opening = "Click";

static AudioSource& Source() { return *Scenes::FindObject("Music")->Get<AudioSource>(); }

TEST(MusicManager, LetsOnePieceFollowAnother) {
    GameWorld game;
    game.Run(0.1f);
    EXPECT_EQ(Source().Clip()->Name(), "MainMenu");
    game.Run(3);
    EXPECT_EQ(Source().Volume(), 1);

    MusicManager::PlayMusic(Calm);
    game.Run(0.9f);
    EXPECT_EQ(Source().Clip()->Name(), "MainMenu");
    game.Run(0.2f);
    EXPECT_EQ(Source().Clip()->Name(), Calm);
    EXPECT_LT(Source().Volume(), 0.2f);
    MusicManager::StopMusic(Wild); // which doesn't play
    game.Run(3);
    EXPECT_EQ(Source().Volume(), 1);

    MusicManager::StopMusic(Calm);
    game.Run(1.1f);
    EXPECT_EQ(Source().Volume(), 0);
    EXPECT_TRUE(Source().IsPlaying()); // it goes on unheard
    MusicManager::PlayMusic(Wild, Opening, 5);
    game.Run(4.9f);
    EXPECT_EQ(Source().Volume(), 0);
    game.Run(0.5f);
    EXPECT_GT(Source().Volume(), 0);
}
