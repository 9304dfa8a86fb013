#include "audio/MusicManager.h"
#include "core/PlayerManager.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Scene.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/SoundClip.h"
#include "player/Player.h"
#include "support/GameWorld.h"
#include "world/MusicTrigger.h"
#include <gtest/gtest.h>

// Any sound can be played as music; these are quick to make.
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
    MusicManager::StopMusic(Wild); // isn't playing, so nothing changes
    game.Run(3);
    EXPECT_EQ(Source().Volume(), 1);

    MusicManager::StopMusic(Calm);
    game.Run(1.1f);
    EXPECT_EQ(Source().Volume(), 0);
    EXPECT_TRUE(Source().IsPlaying()); // the old piece is silent, but hasn't stopped
    MusicManager::PlayMusic(Wild, Opening, 5);
    game.Run(4.9f);
    EXPECT_EQ(Source().Volume(), 0);
    game.Run(0.5f);
    EXPECT_GT(Source().Volume(), 0);
}

// A zone's music changes only for the player who enters the zone, not for friends.
TEST(MusicTrigger, PlaysForThisDevicesPlayer) {
    GameWorld host, guest;
    auto meet = [] { return Player::LocalPlayerEnabled && PlayerManager::Players->size() == 2; };
    host.Host();
    ASSERT_TRUE(host.Until([] { return *Player::LocalPlayerEnabled; }));
    guest.Join();
    ASSERT_TRUE(guest.Until(meet) && host.Until(meet));
    Destroy(Scenes::FindObject("Music zone")); // the island's own
    host.Run(2.5f);

    Vec3 above = Player::LocalPlayer->Position() + Vec3{0, 100, 0};
    Object* zone = Object::Create("Zone");
    zone->SetPosition(above);
    zone->Add<SphereCollider>()->SetRadius(5);
    zone->Get<SphereCollider>()->SetTrigger(true);
    *MusicTrigger::TypeInfo.FindField("_musicToPlay")->As<std::string>(zone->Add<MusicTrigger>()) = Calm;

    auto fallThrough = [&](GameWorld& game) {
        game.Enter();
        Player::LocalPlayer->LocalTeleport(above, 0, true);
        game.Run(0.5f);
        host.Enter();
    };
    fallThrough(guest);
    EXPECT_EQ(Source().Volume(), 0);
    fallThrough(host);
    EXPECT_EQ(Source().Clip()->Name(), Calm);
    EXPECT_GT(Source().Volume(), 0);
    host.Run(3);
    EXPECT_EQ(Source().Volume(), 0); // the player has fallen out of the zone
}

TEST(MusicTrigger, BeginsAgainAfterAFight) {
    GameWorld game;
    game.Host();
    ASSERT_TRUE(game.Until([] { return *Player::LocalPlayerEnabled; }));
    auto hears = [](std::string_view piece) {
        return Source().Clip()->Name() == piece && Source().Volume() == 1;
    };
    ASSERT_TRUE(game.Until([&] { return hears("IslandPalms"); }));
    MusicManager::PlayMusic(Wild);
    ASSERT_TRUE(game.Until([&] { return hears(Wild); }));
    MusicManager::StopMusic(Wild, Opening);
    game.Run(10);
    EXPECT_EQ(Source().Volume(), 0); // time to breathe
    EXPECT_TRUE(game.Until([&] { return hears("IslandPalms"); }));
}
