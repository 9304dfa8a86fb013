#include "drive/Drive.h"
#include "engine/core/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Screenshot.h"
#include "engine/platform/Window.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Time.h"
#include "player/Player.h"
#include "support/GameWorld.h"
#include <benchmark/benchmark.h>
#include <chrono>
#include <ctime>

static double ProcessorSeconds(clockid_t clock) {
    timespec time;
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// A player on the island that has some of everything: at most 33 ms on 8 cores that have nothing else to do, drawn
// without a graphics card. "cores" tells how many it kept busy, "start" how long the first frame of all took to come.
static void GalleryFrame(benchmark::State& state) {
    static constexpr const char* Places[] = {"Camp", "Board", "Hearth", "Bay", "Lagoon", "Overview"};
    using Clock = std::chrono::steady_clock;
    auto start = Clock::now();
    GameWorld game;
    if (!Window::OpenHidden(1280, 720)) return state.SkipWithError("no OpenGL ES 3");
    Time::SetSteady(true);
    game.Host();
    game.Until([] { return *Player::LocalPlayer; });
    Drive drive(false);
    std::string visit = std::string("visit Gallery ") + Places[state.range(0)];
    drive.Do(visit);
    FinishDrawing();
    state.counters["start"] = std::chrono::duration<double>(Clock::now() - start).count();
    for (int i = 0; i < 40; i++) drive.Frame(); // until coarse models for the distance are ready
    drive.Do(visit);
    FinishDrawing();
    double before = ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID);
    auto began = Clock::now();
    for (auto _ : state) drive.Frame();
    FinishDrawing();
    state.counters["cores"] = (ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID) - before) /
                              std::chrono::duration<double>(Clock::now() - began).count();
    state.SetLabel(Places[state.range(0)]);
}
BENCHMARK(GalleryFrame)->DenseRange(0, 5)->Unit(benchmark::kMillisecond)->UseRealTime();

// What the game's own thread does to find, sort and hand over 2000 visible objects: at most 1.5 ms.
static void DrawObjects(benchmark::State& state) {
    static constexpr int Side = 50, Rows = 40;
    static constexpr const char* Models[] = {"Crate", "Barrel", "Shell",   "Rock1",
                                             "Rock2", "Bottle", "Coconut", "Lantern"};
    World world;
    if (!Window::OpenHidden(320, 180)) return state.SkipWithError("no OpenGL ES 3");
    Object::Create("Sun")->Add<Light>()->object.SetRotation(Quat::Euler(50, 0, 0));
    Object::Create("Camera")->Add<Camera>()->object.SetPose({0, 30, -35}, Quat::Euler(45, 0, 0));
    std::vector<Object*> objects;
    for (int i = 0; i < Side * Rows; i++) {
        Object* object = Object::Create("Thing");
        object->SetPosition(
            {static_cast<float>(i % Side - Side / 2), 0, static_cast<float>(i / Side - Rows / 2)});
        object->Add<MeshRenderer>()->SetMesh(
            Assets::Load<Mesh>(std::string("Models/") + Models[i % std::size(Models)]));
        objects.push_back(object);
    }
    for (int i = 0; i < 40; i++) FrameLoop::Run(1 / 30.0f);
    for (auto _ : state) {
        for (size_t i = 0; i < objects.size(); i += 4)
            objects[i]->SetRotation(objects[i]->Rotation() * Quat::Euler(0, 1, 0));
        double before = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID);
        FrameLoop::Run(1 / 30.0f);
        state.SetIterationTime(ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID) - before);
        FinishDrawing();
    }
}
BENCHMARK(DrawObjects)->Unit(benchmark::kMillisecond)->UseManualTime();
