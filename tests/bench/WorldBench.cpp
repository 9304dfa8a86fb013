#include "engine/scene/Frame.h"
#include "engine/scene/Time.h"
#include "player/Player.h"
#include "support/GameWorld.h"
#include "world/IslandManager.h"
#include <benchmark/benchmark.h>
#include <chrono>

static bool IsPlaying() { return static_cast<bool>(Player::LocalPlayer); }

// Everything but the picture, with two players and all that grows there; at most 2 ms.
static void FrameOnTheFirstIsland(benchmark::State& bench) {
    GameWorld host, guest;
    host.Host();
    host.Until(IsPlaying);
    guest.Join();
    guest.Until(IsPlaying);
    host.Enter();
    for (auto _ : bench) FrameLoop::Run(GameWorld::FrameSeconds);
}
BENCHMARK(FrameOnTheFirstIsland)->Unit(benchmark::kMicrosecond);

// At most 1 s, and no frame of it over 100 ms.
static void ChangeOfTheIsland(benchmark::State& bench) {
    using Clock = std::chrono::steady_clock;
    GameWorld game;
    Time::SetSteady(false);
    std::chrono::duration<double, std::milli> longest{0};
    uint8_t island = 0;
    for (auto _ : bench) {
        IslandManager::LoadIsland(island++ % 5);
        while (IslandManager::IsLoading) {
            auto start = Clock::now();
            FrameLoop::Run(GameWorld::FrameSeconds);
            longest = std::max<decltype(longest)>(longest, Clock::now() - start);
        }
    }
    bench.counters["longest frame (ms)"] = longest.count();
}
BENCHMARK(ChangeOfTheIsland)->Unit(benchmark::kMillisecond)->UseRealTime();
