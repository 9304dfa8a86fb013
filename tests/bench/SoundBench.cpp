#include "engine/data/Asset.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/VoiceMix.h"
#include <benchmark/benchmark.h>

// One second of 64 voices that are all heard, each at a pitch of its own: at most 50 ms, 5 % of a core.
static void MixSixtyFourVoices(benchmark::State& bench) {
    SoundClip clip(SampleRate);
    clip.Write(0, std::vector<float>(SampleRate, 0.01f));
    auto mix = std::make_unique<VoiceMix>();
    VoiceMix::Orders orders;
    for (uint32_t i = 0; i < VoiceMix::MaxAudible; i++)
        orders[i] = {.id = i + 1,
                     .sound = clip.Samples().get(),
                     .gains = {0, 0.5f, 0.5f},
                     .pitch = 0.9f + 0.003f * static_cast<float>(i),
                     .loop = true};
    mix->Order(orders);
    std::vector<float> second(SampleRate * 2);
    for (auto _ : bench) mix->Render(second.data(), SampleRate);
}
BENCHMARK(MixSixtyFourVoices)->Unit(benchmark::kMillisecond);

// Reads all sound recipes of the game, which the start waits for: at most 30 ms. The samples are made later.
static void ReadAllRecipes(benchmark::State& bench) {
    for (auto _ : bench)
        for (const std::string& path : Assets::List("Sounds", SoundClip::Kind.suffix)) {
            AssetFile file{path, path + SoundClip::Kind.suffix, {}};
            Assets::Read(file.name, file.text);
            benchmark::DoNotOptimize(SoundClip::Kind.load(file));
        }
}
BENCHMARK(ReadAllRecipes)->Unit(benchmark::kMillisecond);
