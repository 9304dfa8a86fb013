#include "core/GameInfo.h"
#include "core/SaveManager.h"
#include "core/Server.h"
#include "engine/net/Network.h"
#include "engine/scene/Template.h"
#include "frontend/ButtonManager.h"
#include "frontend/MainMenuManager.h"
#include "items/Item.h"
#include "player/Player.h"
#include "support/GameWorld.h"
#include <benchmark/benchmark.h>

static constexpr int Items = 300;

// The time that a save takes from the frame: at most 10 ms. Another thread writes the file.
static void SaveOfAWorldWith300Items(benchmark::State& bench) {
    GameWorld game;
    SaveManager::CreateServer("world", false, false, Difficulty::Default);
    for (uint16_t i = 0; i < Items; i++) {
        SavedPlayer& player = SaveManager::CurServerSave->PlayerRecord(100 + i / 10);
        player.InventoryItems.push_back(
            Item::ItemToSavedItem(static_cast<uint8_t>(i % 10), GameInfo::GetAllSpawnables()[i % 50]));
    }
    game.Host();
    game.Until(GameWorld::IsPlaying);
    for (auto _ : bench) SaveManager::SaveServer(true);
}
BENCHMARK(SaveOfAWorldWith300Items)->Unit(benchmark::kMillisecond)->UseRealTime();

// The time until the guest has a player: at most 300 ms.
static void JoiningAWorldWith300Items(benchmark::State& bench) {
    GameWorld host, guest;
    host.Host();
    host.Until(GameWorld::IsPlaying);
    const auto& kinds = GameInfo::GetAllSpawnables();
    for (int i = 0; i < Items; i++) {
        Vec3 place{static_cast<float>(i % 20) * 2 - 20, 5, static_cast<float>(i / 20) * 2 - 15};
        Network::Spawn(Instantiate(&kinds[i % kinds.size()]->object, place, {},
                                   Server::Instance->DynamicObjectsHolder()));
    }
    host.Run(5); // until the items lie still
    for (auto _ : bench) {
        guest.Join();
        guest.Until(GameWorld::IsPlaying);
        bench.PauseTiming();
        guest.Leave();
        host.Run(0.2f);
        bench.ResumeTiming();
    }
}
BENCHMARK(JoiningAWorldWith300Items)->Unit(benchmark::kMillisecond)->UseRealTime();

// One frame of the main menu without drawing: at most 0.2 ms.
static void MenuAtRest(benchmark::State& bench) {
    GameWorld game;
    game.Run(5);
    for (auto _ : bench) game.Run(GameWorld::FrameSeconds);
}
BENCHMARK(MenuAtRest)->Unit(benchmark::kMicrosecond);

// From the menu into a world, and back again: at most 2 s each.
static void IntoAWorldAndBack(benchmark::State& bench) {
    GameWorld game;
    ButtonManager::Instance->BeginCreateServer("world");
    for (auto _ : bench) {
        game.Until([] { return !MainMenuManager::IsInMenu; });
        ButtonManager::Instance->MainMenuButton();
        SaveManager::SelectServer("world");
        ButtonManager::Instance->LoadServerButton();
    }
}
BENCHMARK(IntoAWorldAndBack)->Unit(benchmark::kMillisecond)->UseRealTime();
