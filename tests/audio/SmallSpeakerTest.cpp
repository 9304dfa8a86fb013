#include "engine/sound/Filter.h"
#include "engine/sound/Recording.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundMaker.h"

static constexpr float LowestTone = 800; // Hz; phones play little below
// Decibels above that tone, of birds and leaves at the volume of the game.
static constexpr float IslandLife = -41;

static float LoudestAbove(float hertz, const SampleBuffer& samples) {
    SoundMaker::Hurry(samples);
    samples.WaitUntilReady();
    std::vector<float> heard(static_cast<size_t>(samples.frames));
    samples.Copy(0, samples.frames, 0, false, heard.data());
    Filter first(Filter::High), second(Filter::High);
    first.Tune(hertz, 0.54f); // together they cut sharply, and change nothing above
    second.Tune(hertz, 1.31f);
    for (float& sample : heard) sample = second.Run(first.Run(sample)) * samples.gain;
    float loudest = -100;
    for (float at = 0; at + 0.1f <= static_cast<float>(samples.frames) / SampleRate; at += 0.05f)
        loudest = std::max(loudest, Recording::Decibels(heard, at, at + 0.1f));
    return loudest;
}

TEST(SmallSpeaker, PlaysWhatPlayersMustHear) {
    struct {
        const char* sound;
        float volume; // with which the game plays it
    } cases[] = {{"Steps/StepSand_V1", 0.0375f},   {"Steps/StepWood_V1", 0.0375f},
                 {"Steps/StepGrass_V1", 0.0375f},  {"Steps/StepRock_V1", 0.0375f},
                 {"Steps/StepWater_V1", 0.0375f},  {"Boat/OutboardIdleLoop", 0.7f},
                 {"Boat/OutboardLoop", 1},         {"Boat/OutboardStart", 0.5f},
                 {"Boat/OutboardStop", 0.5f},      {"Money/Sell_01", 0.175f},
                 {"Money/Buy_01", 0.175f},         {"UI/Error", 0.15f},
                 {"Water/UnderwaterIn", 0.5f},     {"Water/UnderwaterLoop", 1},
                 {"Combat/Death", 0.5f},           {"Creatures/WhaleSong_V2", 0.5f},
                 {"Player/DropItem", 0.25f},       {"UI/RadarPing", 0.05f},
                 {"Player/Ignite", 0.05f},         {"Rod/FishingrodPullBack_V1", 0.1f},
                 {"Player/PunchSwoosh", 0.125f},   {"Player/TalkLoop", 0.375f},
                 {"Water/BaitHitWater_V1", 0.125f}};
    for (const auto& played : cases) {
        auto* clip = Assets::Load<SoundClip>(Format("Sounds/{}", played.sound));
        ASSERT_TRUE(clip) << played.sound;
        float level = LoudestAbove(LowestTone, *clip->Samples()) + 20 * std::log10(played.volume);
        EXPECT_GT(level, IslandLife) << played.sound;
    }
}
