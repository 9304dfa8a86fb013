#include "combat/ProjectileManager.h"
#include "combat/WeaponInfo.h"
#include "engine/math/Random.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Scene.h"
#include "player/Player.h"
#include "support/GameWorld.h"
#include <benchmark/benchmark.h>

// All players shoot on the first island: 256 shots in the air add at most 0.5 ms to a frame.
static void ShotsInTheAir(benchmark::State& bench) {
    GameWorld host;
    host.Host();
    host.Until([] { return *Player::LocalPlayer && Scenes::Find("Island1"); });
    host.Run(3);
    Random random;
    Vec3 above = Player::LocalPlayer->Position() + Vec3::Up * 2;
    int64_t frame = 0, missing = 0;
    for (auto _ : bench) {
        // A shot flies for one and a half seconds.
        for (missing += bench.range(0) * (frame++ % 75 == 0); missing > 0; missing -= 64) {
            std::vector<Vec3> velocities;
            for (int i = 0; i < 64; i++)
                velocities.push_back(Vec3{random.Float(-1, 1), 0.2f, 1}.Normalized() * 120);
            ProjectileManager::Instance->AddProjectiles(*Player::LocalPlayer, {.ProjectileGravity = 20},
                                                        above, velocities);
        }
        FrameLoop::Run(GameWorld::FrameSeconds);
    }
}
BENCHMARK(ShotsInTheAir)->ArgName("shots")->Arg(0)->Arg(256)->Unit(benchmark::kMicrosecond);
