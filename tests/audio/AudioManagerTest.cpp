#include "audio/AudioManager.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "engine/sound/Mixer.h"
#include "engine/sound/SoundClip.h"
#include "support/GameWorld.h"
#include <gtest/gtest.h>
#include <set>

TEST(AudioManager, SetsVolumesInDecibels) {
    GameWorld game;
    struct {
        VolumeType type;
        float to;
        const char* group;
        float decibels;
    } cases[] = {
        {VolumeType::Master, 0, "Master", -80}, {VolumeType::Music, 2, "Music", 0},
        {VolumeType::FX, 0.5f, "FX", -6.02f},   {VolumeType::FX, 0.5f, "FXBypassMute", -6.02f},
        {VolumeType::Gain, 0.3f, "Music", 0},
    };
    for (const auto& volume : cases) {
        AudioManager::SetVolume(volume.to, volume.type);
        EXPECT_NEAR(Mixer::Level(volume.group), volume.decibels, 0.01f) << volume.group;
    }
    EXPECT_EQ(AudioManager::MicrophoneGain, 0.3f);

    AudioManager::MuteTemporarily();
    EXPECT_EQ(Mixer::Level("FX"), -80);
    game.Run(1);
    AudioManager::MuteTemporarily(); // while the sound is fading in again
    game.Run(6);
    EXPECT_NEAR(Mixer::Level("FX"), -6.02f, 0.01f);
    EXPECT_NEAR(Mixer::Level("Music"), 0, 0.01f);
}

// Counts the sound sources that played last at this place.
static int SourcesAt(Vec3 place) {
    int count = 0;
    for (Object* source : Scenes::FindObject("Sound")->Children()) count += source->Position() == place;
    return count;
}

TEST(AudioManager, RepeatsNoNameTooSoon) {
    GameWorld game;
    Vec3 first{1, 0, 0}, second{2, 0, 0}, third{3, 0, 0};
    AudioManager::PlayClipAt("Poof", first);
    EXPECT_EQ(SourcesAt(first), 0); // no sounds in the world while no player is in it
    AudioManager::HearsWorld = true;
    AudioManager::PlayRandomClipAt("PickUp_V", first, false, AudioDistance::Short, 1, 0.5f);
    AudioManager::PlayRandomClipAt("PickUp_V", second, false, AudioDistance::Short, 1, 0.5f);
    EXPECT_EQ(SourcesAt(first), 1);
    EXPECT_EQ(SourcesAt(second), 0);
    game.Run(0.6f);
    for (int i = 0; i < 60; i++) AudioManager::PlayClipAt("Poof", third, false, AudioDistance::Short, {}, 0);
    EXPECT_EQ(SourcesAt(third), 50); // there are only 50 sources; they are used in turn

    LogCapture log;
    AudioManager::PlayGlobalClip("Silence");
    EXPECT_TRUE(log.Contains("Missing clip: Silence"));
}

TEST(AudioManager, PlaysAllVariantsThatThereAreButNoneTwiceRunning) {
    GameWorld game;
    std::set<SoundClip*> files, heard;
    for (SoundClip* clip : Assets::LoadAll<SoundClip>("Sounds/Creatures"))
        if (clip->Name().starts_with("Seagull_V")) files.insert(clip);
    SoundClip* last = nullptr;
    for (int i = 0; i < 300; i++) {
        SoundClip* clip = AudioManager::GetRandomClip("Seagull_V");
        EXPECT_NE(clip, last);
        heard.insert(last = clip);
    }
    EXPECT_EQ(heard, files);
    EXPECT_EQ(AudioManager::GetRandomClip("Poof"), AudioManager::GetClip("Poof"));
}

TEST(AudioManager, MeasuresVoices) {
    std::vector<float> frame(480);
    EXPECT_EQ(AudioManager::GetDecibel(frame), -80);
    std::fill_n(frame.begin() + 16, 16, 0.5f);
    EXPECT_NEAR(AudioManager::GetDecibel(frame), -6.02f, 0.01f);
    EXPECT_EQ(AudioManager::GetRms({}), 0);
}
