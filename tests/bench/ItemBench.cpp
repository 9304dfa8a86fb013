#include "core/GameInfo.h"
#include "core/OnlineIslandManager.h"
#include "creatures/Creature.h"
#include "engine/math/Random.h"
#include "engine/net/Network.h"
#include "engine/physics/Body.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Scene.h"
#include "items/Item.h"
#include "items/ItemManager.h"
#include "player/Player.h"
#include "support/GameWorld.h"
#include <benchmark/benchmark.h>

namespace {
// A host and a guest in the scene "DevIsland", with items all over the ground.
struct Beach {
    GameWorld host, guest;
    Random random;
    std::vector<Item*> items;

    explicit Beach(int count) {
        host.Host();
        host.Until(GameWorld::IsPlaying);
        OnlineIslandManager::TpToSpecificIsland(5);
        host.Until([] { return Scenes::Find("DevIsland") != nullptr; });
        guest.Join();
        guest.Until([] { return *Player::LocalPlayer && Scenes::Find("DevIsland"); });
        host.Enter();
        std::vector<Item*> kinds = GameInfo::GetAllSpawnables();
        std::erase_if(kinds, [](const Item* kind) { return kind->Get<Creature>(); }); // creatures never rest
        for (int i = 0; i < count; i++) {
            Vec3 place{random.Float(-25, 25), 4, random.Float(-25, 25)};
            items.push_back(ItemManager::SpawnNewItem(kinds[i % 30], place, Quat()));
        }
        host.Run(10);
    }

    void Run(benchmark::State& bench, GameWorld& world) {
        host.Enter();
        uint64_t sent = Network::SentBytes();
        int frames = 0;
        world.Enter();
        for (auto _ : bench) {
            FrameLoop::Run(GameWorld::FrameSeconds);
            frames++;
        }
        host.Enter();
        bench.counters["bytes a frame"] = static_cast<double>(Network::SentBytes() - sent) / frames;
    }
};
} // namespace

// 300 items at rest add at most 0.3 ms to a frame, and send nothing.
static void ThingsAtRest(benchmark::State& bench) {
    Beach beach(static_cast<int>(bench.range(0)));
    beach.Run(bench, bench.range(1) ? beach.guest : beach.host);
}
BENCHMARK(ThingsAtRest)
    ->ArgNames({"things", "guest"})
    ->ArgsProduct({{0, 300}, {0, 1}})
    ->Unit(benchmark::kMicrosecond);

// 30 items that fly and tumble: at most 3 ms.
static void ThingsThrown(benchmark::State& bench) {
    Beach beach(300);
    for (auto _ : bench) {
        bench.PauseTiming();
        if (beach.items[0]->Rig()->IsAsleep())
            for (int i = 0; i < 30; i++)
                beach.items[i]->Rig()->SetVelocity({beach.random.Float(-5, 5), 8, 3});
        bench.ResumeTiming();
        FrameLoop::Run(GameWorld::FrameSeconds);
    }
}
BENCHMARK(ThingsThrown)->Unit(benchmark::kMicrosecond);
