#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/math/Random.h"
#include "engine/scene/Scene.h"
#include "engine/sound/SoundClip.h"
#include "voice/Denoiser.h"
#include "voice/FixedLengthArrayPool.h"
#include "voice/HushSerializableReactiveProperty.h"
#include "voice/MicrophoneDevicesListener.h"
#include "voice/VcAudioOutput.h"
#include "voice/VcConfig.h"
#include "voice/VcInputFilter.h"
#include "voice/VcJitter.h"
#include "voice/VcMic.h"
#include <cmath>
#include <gtest/gtest.h>
#include <numeric>

TEST(VcConfig, TakesFramesOfThreeLengths) {
    struct {
        int framesize, milliseconds, samples;
    } cases[] = {
        {OPUS_FRAMESIZE_10_MS, 10, 480}, {OPUS_FRAMESIZE_20_MS, 20, 960}, {OPUS_FRAMESIZE_40_MS, 40, 1920}};
    for (auto [framesize, milliseconds, samples] : cases) {
        VcConfig config;
        config.framesize = framesize;
        config.Init();
        EXPECT_EQ(config.framePeriodMs, milliseconds);
        EXPECT_EQ(config.samplesPerFrame, samples);
        EXPECT_EQ(config.framesPerClip * samples, VcConfig::SamplesPerClip);
    }
    for (int framesize : {OPUS_FRAMESIZE_5_MS, OPUS_FRAMESIZE_60_MS, 5010, 20}) {
        VcConfig config;
        config.framesize = framesize;
        EXPECT_THROW(config.Init(), std::invalid_argument);
    }
}

TEST(VcJitter, IsHowMuchArrivalsVaryWhateverTheClocksShow) {
    VcConfig config;
    VcJitter steady(config), shaky(config);
    float calm = 0, varied = 0;
    for (int i = 0; i < 200; i++) {
        double said = 1000 + i * 0.02;
        calm = steady.Update(said, i * 0.02);
        varied = shaky.Update(said, i * 0.02 + (i % 2 ? 0.01 : -0.01));
    }
    EXPECT_NEAR(calm, 0, 1e-4f);
    EXPECT_NEAR(varied, 0.01f, 1e-3f);
}

TEST(HushSerializableReactiveProperty, TellsOfChangesOnlyAndBeforeTheyAreKept) {
    HushSerializableReactiveProperty<std::string> name;
    struct : Tracked {
    } listener;
    std::string heard;
    name.OnValueChanged.Add(&listener,
                            [&](const std::string& to) { heard += name.Value() + ">" + to + " "; });
    name = "a";
    name = "a";
    name = "b";
    EXPECT_EQ(heard, ">a a>b ");
}

TEST(FixedLengthArrayPool, GivesBackArraysOfTheSameLength) {
    World world;
    std::vector<float> array = FixedLengthArrayPool<float>::Rent(960);
    const float* memory = array.data();
    FixedLengthArrayPool<float>::Return(std::move(array));
    EXPECT_NE(FixedLengthArrayPool<float>::Rent(961).data(), memory);
    EXPECT_EQ(FixedLengthArrayPool<float>::Rent(960).data(), memory);
}

// ---- Microphones

TEST(VcMic, RecordsTheChosenMicrophoneAsSoonAsItIsThere) {
    World world;
    SoundClip sound(SampleRate);
    VcMic mic(960);
    struct : Tracked {
    } listener;
    std::string heard;
    mic.OnActiveDeviceChanged.Add(&listener, [&](const std::string& device) { heard += device + "."; });
    auto reconnect = [&] { return mic.ShouldReconnect() && mic.StartRecording(); };

    mic.SetSelectedDevice("Headset");
    EXPECT_FALSE(reconnect());
    mic.PlugIn("Built in", sound);
    EXPECT_TRUE(reconnect());
    mic.PlugIn("Headset", sound);
    EXPECT_TRUE(reconnect());
    EXPECT_FALSE(mic.ShouldReconnect());
    mic.SetSelectedDevice("Built in"); // moves at once
    mic.Unplug("Built in");
    EXPECT_TRUE(reconnect());
    EXPECT_EQ(heard, "Built in..Headset..Built in..Headset.");
}

TEST(MicrophoneDevicesListener, TellsOnlyOfChanges) {
    int changes = 0;
    MicrophoneDevicesListener listener([&] { changes++; });
    for (const std::vector<std::string>& devices :
         {std::vector<std::string>{}, {"a", "b"}, {"b", "a"}, {"b"}, {"c"}})
        listener.Poll(devices);
    EXPECT_EQ(changes, 3);
}

// ---- Noise

static float Power(std::span<const float> samples) {
    return std::inner_product(samples.begin(), samples.end(), samples.begin(), 0.0f);
}

// By how many decibels a sound of two seconds changes, after the two seconds in which the denoiser gets used to it.
static float ChangeByDenoising(float noiseLevel, float voiceLevel) {
    std::unique_ptr<Denoiser> denoiser = Denoiser::Create();
    Random random(1);
    float wind = 0, before = 0, after = 0;
    for (int frame = 0; frame < 400; frame++) {
        std::array<float, Denoiser::FrameSize> samples;
        for (int i = 0; i < Denoiser::FrameSize; i++) {
            float time = static_cast<float>(frame * Denoiser::FrameSize + i) / SampleRate;
            wind += (random.Float(-1, 1) - wind) * 0.02f;
            samples[i] = wind * noiseLevel;
            if (frame % 40 >= 25) continue; // between two words
            float phase = 130 * time * 2 * Pi + 3 * std::sin(time * 6);
            for (float tone = 1; tone < 20; tone++) samples[i] += std::sin(phase * tone) / tone * voiceLevel;
        }
        if (frame >= 200) before += Power(samples);
        denoiser->Process(samples);
        if (frame >= 200) after += Power(samples);
    }
    return 10 * std::log10(after / before);
}

TEST(Denoiser, RemovesNoiseAndLeavesVoices) {
    if (!Denoiser::Create()) GTEST_SKIP() << "built without the library";
    EXPECT_LT(ChangeByDenoising(0.1f, 0), -15);
    EXPECT_NEAR(ChangeByDenoising(0.1f, 0.1f), 0, 1);
}

// ---- Filters

class Halver : public VcOutputFilter {
    COMPONENT(Halver, VcOutputFilter)
protected:
    void Filter(int, std::span<float> samples, float) override {
        for (float& sample : samples) sample /= 2;
    }
};
FIELDS(Halver)

class Listener : public VcAudioOutput {
    COMPONENT(Listener, VcAudioOutput)
public:
    std::vector<float> heard;

protected:
    void ReceiveFrame(int, std::span<const float> samples, float) override {
        heard.assign(samples.begin(), samples.end());
    }
};
FIELDS(Listener)

template<class T> static T& FieldIn(Component& component, std::string_view name) {
    return *component.GetType().FindField(name)->As<T>(&component);
}

TEST(VcInputFilter, AFilterThatIsOffIsSkipped) {
    World world;
    Object& object = *Object::Create("Voice");
    auto& first = *object.Add<AudioGainFilter>();
    FieldIn<Ref<VcInputFilter>>(first, "_optionalNextInputFilter") = object.Add<AudioGainFilter>();
    auto filtered = [&] {
        float sample = 0.01f;
        std::span<float> samples(&sample, 1);
        first.FilterRecursively(0, samples);
        return sample;
    };
    EXPECT_FLOAT_EQ(filtered(), 0.25f); // five times as loud, applied twice
    first.SetEnabled(false);
    EXPECT_FLOAT_EQ(filtered(), 0.05f);
}

TEST(VcAudioOutput, WhatOneFiltersStaysTheSameForTheOthers) {
    World world;
    Object& object = *Object::Create("Voice");
    auto& filtered = *object.Add<Listener>();
    auto& plain = *object.Add<Listener>();
    auto& both = *object.Add<MulticastVcAudioOutput>();
    FieldIn<Ref<VcOutputFilter>>(filtered, "_optionalFirstOutputFilter") = object.Add<Halver>();
    FieldIn<std::vector<Ref<VcAudioOutput>>>(both, "_multicastOutputs") = {&filtered, nullptr, &plain};
    both.ReceiveAndFilterFrame(0, std::vector{0.5f, 1.0f}, 0);
    EXPECT_EQ(filtered.heard, (std::vector{0.25f, 0.5f}));
    EXPECT_EQ(plain.heard, (std::vector{0.5f, 1.0f}));
}
