/*
 * Plays tones through the mixer and measures what comes out as numbers. Recording collects the mix
 * for a stretch of time and can call a function in each frame to change things meanwhile; its
 * helpers give loudness in decibels and the sharpest bend of a wave. The fixture keeps a looping
 * tone ready on a source, which tests start themselves. The last two tests open a device, one that
 * is missing and one that only pretends to play.
 */
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/scene/Object.h"
#include "engine/sound/AudioListener.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/Recording.h"
#include <chrono>

using testing::HasSubstr;

static constexpr float Quiet = 0.2f; // far below the loudness at which the mix is turned down

// Fills the whole clip. A clip of SampleRate frames holds a whole number of waves for a whole
// hertz, so it loops without a jump.
static void WriteTone(SoundClip& clip, float hertz, float gain) {
    std::vector<float> samples(clip.Samples()->frames);
    for (size_t i = 0; i < samples.size(); i++)
        samples[i] = gain * std::sin(6.2831853f * hertz * static_cast<float>(i) / SampleRate);
    clip.Write(0, samples);
}

class SoundScene : public testing::Test {
protected:
    SoundScene() {
        WriteTone(tone, 480, Quiet);
        source->SetClip(&tone);
        source->SetLooping(true);
    }

    // The order counts: objects need the World, and source needs speaker.
    World world;
    SoundClip tone{SampleRate};
    Object* speaker = Object::Create("speaker");
    AudioSource* source = speaker->Add<AudioSource>();
};

TEST_F(SoundScene, LevelsOfGroupsAddUp) {
    source->SetGroup({SoundGroup::Find("Music")});
    source->Play();
    float full = Recording::Decibels(Recording(0.2f).left);
    Mixer::SetLevel("Music", -6);
    Mixer::SetLevel("Master", -10);
    Mixer::SetLevel("FX", -80);
    // -6 for the group and -10 for Master add up to -16; FX isn't on the way of this sound.
    // Measuring starts 0.05 seconds in, past the first moments after the changes.
    EXPECT_NEAR(Recording::Decibels(Recording(0.3f).left, 0.05f), full - 16, 0.1f);
    EXPECT_EQ(Mixer::Level("Music"), -6);
}

TEST_F(SoundScene, NothingClicks) {
    source->Play();
    // A frame is 0.02 seconds: silence from 0.4 to 0.6, a jump in time at 0.8 and the end at 2.
    // The measurements below lie a little after each change, to leave room for a short fade.
    Recording recording(2.5f, [&](int frame) {
        if (frame == 20) source->SetVolume(0);
        if (frame == 30) source->SetVolume(1);
        if (frame == 40) source->SetTime(0.00052f); // a quarter of a wave further
        if (frame == 100) source->Stop();
    });
    // The step of the phase from sample to sample. A sine bends by at most its height times the
    // square of this; the check allows three times that, far less than a sudden jump would give.
    float wave = 6.2831853f * 480 / SampleRate;
    EXPECT_LT(Recording::Sharpest(recording.left), Quiet * wave * wave * 3);
    EXPECT_LT(Recording::Decibels(recording.left, 0.45f, 0.55f), -90);
    EXPECT_GT(Recording::Decibels(recording.left, 1.9f, 1.98f), -20);
    EXPECT_LT(Recording::Decibels(recording.left, 2.1f), -90);
}

TEST_F(SoundScene, OneShotsOverlapAndEachIsHeardOnce) {
    SoundClip knock(2000);
    WriteTone(knock, 2000, Quiet);
    Recording recording(0.5f, [&](int frame) {
        if (frame == 5 || frame == 6) source->PlayOneShot(&knock, frame == 5 ? 1 : 0.5f);
    });
    std::vector<int> starts;
    // A sine passes zero twice in each wave, so only 100 quiet samples in a row count as silence.
    // Starting high lets the very first sound count.
    int silent = 1000;
    for (size_t i = 0; i < recording.left.size(); i++) {
        if (std::abs(recording.left[i]) < 0.001f) {
            silent++;
            continue;
        }
        if (silent >= 100) starts.push_back(static_cast<int>(i));
        silent = 0;
    }
    ASSERT_EQ(starts.size(), 1u); // the second begins while the first still sounds
    EXPECT_NEAR(starts[0], SampleRate / 10, 300);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(SoundScene, PlacesSoundsAroundTheListener) {
    Object* ears = Object::Create("ears");
    ears->Add<AudioListener>();
    ears->SetRotation(Quat::Euler(0, 90, 0)); // looks along x, so that -z is on its right
    source->SetSpatialBlend(1);
    source->SetDistances(2, 10);
    source->Play();
    auto hear = [&](Vec3 position) {
        speaker->SetPosition(position);
        // One frame has to pass before the mixer knows the new place.
        FrameLoop::Run(0.02f);
        return Recording(0.1f);
    };
    Recording right = hear({0, 0, -2}), ahead = hear({2, 0, 0}), halfway = hear({6, 0, 0}),
              far = hear({11, 0, 0});
    EXPECT_GT(Recording::Decibels(right.right), Recording::Decibels(right.left) + 6);
    EXPECT_NEAR(Recording::Decibels(ahead.right), Recording::Decibels(ahead.left), 0.1f);
    // 6 is halfway between the distances 2 and 10. A loss of 12 dB leaves a quarter of the height,
    // the square of the half that a straight line would give.
    EXPECT_NEAR(Recording::Decibels(halfway.left), Recording::Decibels(ahead.left) - 12, 0.5f);
    EXPECT_LT(Recording::Decibels(far.left), -90);
}

TEST_F(SoundScene, HighTonesAreLostFarAwayAndInDullGroups) {
    SoundClip hiss(SampleRate);
    WriteTone(hiss, 8000, Quiet);
    Object::Create("ears")->Add<AudioListener>();
    source->SetGroup({SoundGroup::Find("Surroundings")});
    source->SetSpatialBlend(1);
    source->SetDistances(200, 300); // so that the way alone makes nothing softer
    auto hear = [&](SoundClip& clip, float distance) {
        speaker->SetPosition({0, 0, distance});
        source->SetClip(&clip);
        source->Play();
        FrameLoop::Run(0.02f);
        return Recording::Decibels(Recording(0.3f).left, 0.1f);
    };
    float low = hear(tone, 1), high = hear(hiss, 1);
    EXPECT_NEAR(high, low, 0.5f);
    // The low tone keeps its loudness at 150, so what the high one loses there comes from its
    // pitch and not from the distances set above.
    EXPECT_NEAR(hear(tone, 150), low, 1);
    EXPECT_LT(hear(hiss, 150), high - 12);
    Mixer::SetDullness("Surroundings", 0.94f);
    EXPECT_LT(hear(hiss, 1), high - 30);
}

TEST_F(SoundScene, PlaysWhatIsWrittenMeanwhile) {
    SoundClip voice(SampleRate);
    source->SetClip(&voice);
    source->Play();
    std::vector<float> packet(960);
    float loudness = 0;
    Recording recording(1.5f, [&](int frame) {
        // Writes three packets ahead of the place that plays, across the end of the clip too.
        for (size_t i = 0; i < packet.size(); i++)
            packet[i] = Quiet * std::sin(6.2831853f * 600 * static_cast<float>(frame * 960 + i) / SampleRate);
        // Positions past the end of the clip go on at its start, which the looping source reaches
        // in time. The recording is half a second longer than the clip.
        voice.Write((frame + 3) * 960, packet);
        if (frame == 50) loudness = source->Loudness();
    });
    // A sine of height 0.2 has a mean loudness of 20 · log10(0.2 / √2) = -17 dB.
    EXPECT_NEAR(Recording::Decibels(recording.left, 0.1f), -17, 0.1f);
    EXPECT_NEAR(loudness, -17, 0.5f);
    EXPECT_LT(Recording::Sharpest(recording.left), 0.02f);
}

TEST_F(SoundScene, KeepsWhatMattersAmongTooManySounds) {
    SoundClip hiss(SampleRate * 10);
    AudioSource* crowd = Object::Create("crowd")->Add<AudioSource>();
    crowd->SetPriority(200);
    crowd->SetVolume(0.5f);
    // The 20 frames in between take 0.4 seconds, so none of these ten-second sounds ends by
    // itself. Nothing is written to hiss, which leaves the tone alone in the measurement.
    for (int i = 0; i < 1000; i++) {
        crowd->PlayOneShot(&hiss);
        if (i % 50 == 0) FrameLoop::Run(0.02f);
    }
    source->Play();
    EXPECT_TRUE(source->IsPlaying());
    EXPECT_NEAR(Recording::Decibels(Recording(0.2f).left, 0.05f), -17, 0.1f);
}

TEST_F(SoundScene, GoesOnWithoutASoundCard) {
    // Has to be set before OpenDevice, as SDL looks for its driver there.
    setenv("SDL_AUDIODRIVER", "missing", 1);
    LogCapture log;
    Mixer::OpenDevice();
    source->SetLooping(false);
    source->Play();
    for (int i = 0; i < 25; i++) FrameLoop::Run(0.02f);
    // 25 frames of 0.02 seconds: without a device the game time moves the sound along. It is one
    // second long, so the 300 frames below see its end.
    EXPECT_NEAR(source->Time(), 0.5f, 0.01f);
    for (int i = 0; i < 300; i++) FrameLoop::Run(0.02f);
    EXPECT_FALSE(source->IsPlaying());
    size_t first = log.Text().find("no sound device");
    EXPECT_NE(first, std::string::npos);
    // The message may come once, not again in each of the many frames.
    EXPECT_EQ(log.Text().find("no sound device", first + 1), std::string::npos);
}

TEST_F(SoundScene, PlaysOnASoundCard) {
    // The dummy driver of SDL takes samples like a card but plays nothing.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Mixer::OpenDevice();
    source->Play();
    FrameLoop::Run(0.02f);
    // The process number in the name keeps test runs side by side from writing the same file.
    ASSERT_TRUE(Mixer::Record(Format("{}card{}.wav", testing::TempDir(), getpid()), 0.1f));
    // Waits in real time, as the device works at its own pace; the limit ends the test if it never
    // asks.
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (Mixer::IsRecording() && std::chrono::steady_clock::now() < end) FrameLoop::Run(0);
    EXPECT_FALSE(Mixer::IsRecording()); // no game time has passed: the card asks for the samples
    EXPECT_GT(source->Time(), 0.05f);
}
