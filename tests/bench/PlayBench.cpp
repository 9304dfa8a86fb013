#include "Allocations.h"
#include "drive/Drive.h"
#include "engine/net/Network.h"
#include "engine/scene/Frame.h"
#include "player/Player.h"
#include "player/PlayerCamera.h"
#include "support/GameWorld.h"
#include <benchmark/benchmark.h>

// How much memory and traffic the host needs while a guest stands at the jetty. Only rare events may allocate, like a
// save or a new animal: at most 0.4 times per frame, and 0.8 times with the footsteps and new texts of a walking player.
// Animals and the boat send at most 4000 bytes per second, most of them for the gulls, which tell their places with each
// network tick. A walking player sends 1000 more.
static void OrdinaryPlay(benchmark::State& bench) {
    bool walks = bench.range(0);
    GameWorld host, guest;
    host.Host();
    host.Until(GameWorld::IsPlaying);
    guest.Join();
    guest.Until(GameWorld::IsPlaying);
    host.Enter();
    Drive drive(false);
    drive.Do("visit Island1 Market");
    if (walks) drive.Do("hold w");
    host.Run(30); // until the items on the beach lie still
    uint64_t sent = Network::SentBytes();
    int64_t made = 0, frames = 0;
    for (auto _ : bench) {
        if (walks) Player::LocalPlayer->Camera()->AddTouchLook({2, 0}); // in a circle
        size_t before = CountAllocations();
        FrameLoop::Run(GameWorld::FrameSeconds);
        made += CountAllocations() - before;
        frames++;
        bench.PauseTiming();
        guest.Enter();
        FrameLoop::Run(GameWorld::FrameSeconds);
        host.Enter();
        bench.ResumeTiming();
    }
    auto count = static_cast<double>(frames);
    bench.counters["allocations a frame"] = static_cast<double>(made) / count;
    bench.counters["bytes a second"] =
        static_cast<double>(Network::SentBytes() - sent) / (count * GameWorld::FrameSeconds);
}
BENCHMARK(OrdinaryPlay)->ArgName("walks")->Arg(0)->Arg(1)->Iterations(3000)->Unit(benchmark::kMicrosecond);
