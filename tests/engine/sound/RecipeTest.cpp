#include "engine/core/Log.h"
#include "engine/sound/Recording.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundMaker.h"
#include <filesystem>

using testing::HasSubstr;

// Writes the recipe and makes its clip.
template<class Clip> static std::vector<float> Record(const std::string& name, std::string_view recipe) {
    setenv("XDG_CACHE_HOME", "/dev/null", 1); // no cache: results of an earlier version would hide mistakes
    std::string folder = Format("{}sounds{}", testing::TempDir(), getpid()), before = Assets::Folder();
    std::filesystem::create_directories(folder);
    std::ofstream(folder + "/" + name + Clip::Kind.suffix) << recipe;
    Assets::SetFolder(folder);
    Clip* clip = Assets::Load<Clip>(name);
    Assets::SetFolder(before);
    if (!clip) return {};
    SoundMaker::Hurry(*clip->Samples());
    clip->Samples()->WaitUntilReady();
    std::vector<float> samples(clip->Samples()->frames);
    clip->Samples()->Copy(0, clip->Samples()->frames, 0, false, samples.data());
    return samples;
}

static float Pitch(const std::vector<float>& samples, float from, float to) {
    int rises = 0;
    auto first = static_cast<size_t>(from * SampleRate), end = static_cast<size_t>(to * SampleRate);
    for (size_t i = first + 1; i < end; i++) rises += samples[i - 1] < 0 && samples[i] >= 0;
    return static_cast<float>(rises) / (to - from);
}

TEST(SoundRecipe, LoopsWithoutASeam) {
    for (const char* layer : {R"({"wave": "Sine", "pitch": 313})", R"({"wave": "Brown", "lowPass": 300})"}) {
        std::vector<float> once = Record<SoundClip>(Format("Hum{}", std::string_view(layer).size()),
                                                  Format(R"({{"loop": 0.7, "layers": [{}]})", layer));
        ASSERT_EQ(once.size(), 33600u);
        std::vector<float> twice = once;
        twice.insert(twice.end(), once.begin(), once.end());
        EXPECT_LT(Recording::Sharpest(twice), Recording::Sharpest(once) * 1.1f) << layer;
        float whole = Recording::Decibels(once);
        for (float at = 0; at < 0.7f; at += 0.1f)
            EXPECT_NEAR(Recording::Decibels(once, at, at + 0.1f), whole, 4) << layer;
    }
}

TEST(SoundRecipe, VariesABase) {
    auto first = Record<SoundClip>("Hiss", R"({"loudness": -20, "layers": [{"wave": "White", "decay": 0.2}]})");
    auto second = Record<SoundClip>("Hiss2", R"({"base": "Hiss", "seed": 2, "loudness": -26})");
    ASSERT_EQ(second.size(), first.size());
    EXPECT_NEAR(Recording::Decibels(second), Recording::Decibels(first) - 6, 1);
    float likeness = 0;
    for (size_t i = 0; i < first.size(); i++) likeness += first[i] * second[i];
    EXPECT_LT(std::abs(likeness) / static_cast<float>(first.size()), 0.0001f);
}

TEST(SoundRecipe, BeginsWithWhatWouldComeBefore) {
    auto samples = Record<SoundClip>(
        "Early", R"({"layers": [{"wave": "Pink", "at": -0.5, "length": 1, "sustain": 1}]})");
    EXPECT_GT(Recording::Decibels(samples, 0, 0.1f), -40);
}

TEST(SoundRecipe, NamesThePlaceOfMistakes) {
    struct Case {
        const char *recipe, *report;
    };
    int number = 0;
    for (Case c :
         {Case{"{\"layers\": [\n{\"wave\": \"Sinus\", \"pitch\": 3}]}", ":2: wave: one of Sine"},
          Case{"{\"layers\": [\n{\"wave\": \"Sine\"}]}", "needs a pitch"},
          Case{"{\"loudnes\": 3,\n\"layers\": []}", ":1: loudnes: SoundRecipe has no such field"},
          Case{"{\n\"base\": \"Circle3\"}", "in a circle"},
          Case{"{\"loop\": 1, \"layers\": [{\"wave\": \"Pink\", \"at\": 1e30}]}", "too long"},
          Case{"{\n\"base\": \"None\"}", ":2: base: there is no None"}, Case{"{\"layers\": [", "line 1"}}) {
        LogCapture log;
        Record<SoundClip>(Format("Circle{}", number++), c.recipe);
        EXPECT_THAT(log.Text(), HasSubstr(c.report));
    }
}

TEST(MusicRecipe, PlaysNotesInTime) {
    auto samples = Record<Music>(
        "Scale", R"({"tempo": 60, "reverb": 0.1, "instruments": {"Pipe": {"reverb": -80, "layers": [
        {"wave": "Sine", "sustain": 1, "release": 0.01}]}}, "patterns": {"Up": "a4:.5 b | - a5:.25 ~"},
        "sections": [{"Pipe": "Up"}, {"Pipe": "Up Up"}], "loop": true})");
    ASSERT_EQ(samples.size(), SampleRate * 6u);
    for (float start : {0.0f, 2.0f, 4.0f}) {
        EXPECT_NEAR(Pitch(samples, start + 0.05f, start + 0.45f), 440, 5);
        EXPECT_NEAR(Pitch(samples, start + 0.55f, start + 0.95f), 494, 5);
        EXPECT_LT(Recording::Decibels(samples, start + 1.05f, start + 1.45f), -60);
        EXPECT_NEAR(Pitch(samples, start + 1.55f, start + 1.95f), 880, 5);
    }
}

TEST(MusicRecipe, NamesThePlaceOfMistakes) {
    struct Case {
        const char *pattern, *section, *report;
    };
    int number = 0;
    for (Case c : {Case{"a4 h", "{\"Pipe\": \"Up\"}", ":2: Up: \"h\" isn't a note"},
                   Case{"a4 b | a | c", "{\"Pipe\": \"Up\"}", "has 1 beats, the first one 2"},
                   Case{"a4", "{\"Horn\": \"Up\"}", "there is no such instrument"},
                   Case{"a4", "{\"Pipe\": \"Down\"}", "there is no pattern \"Down\""},
                   Case{"a4:inf", "{\"Pipe\": \"Up\"}", "music must last up to 600 seconds"}}) {
        LogCapture log;
        auto samples = Record<Music>(Format("Wrong{}", number++),
                                   Format(R"({{"instruments": {{"Pipe": {{}}}, "patterns": {{
            "Up": "{}"}, "sections": [{}]})",
                                          c.pattern, c.section));
        EXPECT_THAT(log.Text(), HasSubstr(c.report));
        EXPECT_TRUE(samples.empty());
    }
}

TEST(Recipes, OfTheGameAreAllInOrder) {
    LogCapture log;
    std::map<std::string_view, int> names;
    for (SoundClip* clip : Assets::LoadAll<SoundClip>("Sounds")) names[clip->Name()]++;
    for (Music* music : Assets::LoadAll<Music>("Music")) names[music->Name()]++;
    EXPECT_EQ(log.Text(), "");
    EXPECT_GT(names.size(), 200u);
    for (auto [name, count] : names)
        EXPECT_EQ(count, 1) << name << " is asked for by name, so there can be only one";
}
