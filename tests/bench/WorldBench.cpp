#include "drive/Drive.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Time.h"
#include "support/GameWorld.h"
#include "world/IslandManager.h"
#include <benchmark/benchmark.h>
#include <chrono>
#include <malloc.h>

// A whole frame without the picture, with two players and all plants and animals: at most 2 ms.
static void FrameOnTheFirstIsland(benchmark::State& bench) {
    GameWorld host, guest;
    host.Host();
    host.Until(GameWorld::IsPlaying);
    guest.Join();
    guest.Until(GameWorld::IsPlaying);
    host.Enter();
    for (auto _ : bench) FrameLoop::Run(GameWorld::FrameSeconds);
}
BENCHMARK(FrameOnTheFirstIsland)->Unit(benchmark::kMicrosecond);

// The player walks from place to place for five minutes. After that, the game uses as much memory as after the first
// minute.
static void WalkOnTheFirstIsland(benchmark::State& bench) {
    GameWorld game;
    game.Host();
    game.Until(GameWorld::IsPlaying);
    Drive drive(false);
    auto walk = [&](int minutes) {
        for (int i = 0; i < minutes * 2; i++)
            for (const char* place : {"Jetty", "Market", "Grove", "Lagoon", "Wreck"}) {
                drive.Do(std::string("visit Island1 ") + place);
                drive.Do("key w 4");
                drive.Do("look 150 0");
                drive.Do("key w 2");
            }
        struct mallinfo2 memory = mallinfo2();
        return static_cast<double>(memory.uordblks + memory.hblkhd) / 1024;
    };
    for (auto _ : bench) {
        double before = walk(1);
        bench.counters["more memory (kB)"] = walk(4) - before;
    }
}
BENCHMARK(WalkOnTheFirstIsland)->Iterations(1)->Unit(benchmark::kSecond);

// At most 1 s, and no single frame over 100 ms.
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
