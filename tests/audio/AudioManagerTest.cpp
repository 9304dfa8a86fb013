#include "audio/AudioManager.h"
#include "engine/sound/Mixer.h"
#include "support/GameWorld.h"
#include <gtest/gtest.h>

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
        {VolumeType::Gain, 0.3f, "Proxy", 0},
    };
    for (const auto& volume : cases) {
        AudioManager::SetVolume(volume.to, volume.type);
        EXPECT_NEAR(Mixer::Level(volume.group), volume.decibels, 0.01f) << volume.group;
    }
    EXPECT_EQ(AudioManager::MicrophoneGain, 0.3f);
}
