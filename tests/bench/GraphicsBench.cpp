#include "drive/Drive.h"
#include "engine/app/App.h"
#include "engine/core/Format.h"
#include "engine/core/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/DrawCosts.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Screenshot.h"
#include "engine/platform/Window.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Time.h"
#include "engine/sound/Mixer.h"
#include "engine/storage/DataFolder.h"
#include "player/Player.h"
#include "support/GameWorld.h"
#include "support/ScratchFolder.h"
#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <sstream>

static constexpr int FirstFrames = 40;   // until all models are on the device and all shaders are built
static constexpr int CountedFrames = 12; // several, because distant shadows aren't drawn in every frame

static double ProcessorSeconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// The processor time of some of Mesa's threads, which draw on machines without a graphics card: one prepares the
// triangles, and the others fill them with pixels. Other programs hardly change these times.
static double DriverSeconds(std::string_view threads) {
    double sum = 0;
    for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task")) {
        std::string name;
        double nanoseconds = 0;
        std::getline(std::ifstream(thread.path() / "comm"), name);
        if (name.find(threads) != name.npos && std::ifstream(thread.path() / "schedstat") >> nanoseconds)
            sum += nanoseconds * 1e-9;
    }
    return sum;
}

static void Visit(GameWorld& game, Drive& drive, const char* scene, const char* place) {
    Time::SetSteady(true);
    game.Host();
    game.Until(GameWorld::IsPlaying);
    drive.Do(Format("visit {} {}", scene, place));
    FinishDrawing();
}

// The time from the start to the first picture of the scene "Gallery": at most 1 s, or 10 s without a cache
// (XDG_CACHE_HOME=/tmp/empty). Run this benchmark alone.
static void GalleryStart(benchmark::State& state) {
    for (auto _ : state) {
        GameWorld game;
        if (!Window::OpenHidden(1280, 720)) return state.SkipWithError("no OpenGL ES 3");
        DrawOnlyForScreenshots();
        Drive drive(false);
        Visit(game, drive, "Gallery", "Camp");
        TakeScreenshot();
    }
}
BENCHMARK(GalleryStart)->Iterations(1)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

namespace {
// The game as players start it.
struct StartedGame {
    StartedGame() {
        DataFolder::SetPath(_folder.path);
        Drive::SkipFirstStart();
        App::Start({.title = "", .scene = "Boot", .isHidden = true});
    }

private:
    ScratchFolder _folder;
    World _world;
};
} // namespace

// The time from the start to the main menu: at most 1 s, or 10 s without a cache. Run this benchmark alone.
static void MenuStart(benchmark::State& state) {
    for (auto _ : state) {
        StartedGame game;
        Drive(true).Do("until menu 60");
    }
}
BENCHMARK(MenuStart)->Iterations(1)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

static void CountDraws(benchmark::State& state, Drive& drive) {
    DrawCosts costs;
    DrawCosts::Counter = &costs;
    for (int i = 0; i < CountedFrames; i++) drive.Frame();
    DrawCosts::Counter = nullptr;
    state.counters["triangles"] = costs.Sum().triangles / CountedFrames;
    state.counters["calls"] = costs.Sum().calls / CountedFrames;
}

// A frame with one or two players at the place: at most 16.7 ms on 8 idle cores, without a graphics card.
static void DrawFrames(benchmark::State& state, const char* scene, const char* place, int players) {
    GameWorld game, guest;
    game.Enter();
    if (!Window::OpenHidden(1280, 720)) return state.SkipWithError("no OpenGL ES 3");
    Drive drive(false);
    Visit(game, drive, scene, place);
    if (players > 1) {
        guest.Join();
        guest.Until(GameWorld::IsPlaying);
        game.Enter();
    }
    for (int i = 0; i < FirstFrames; i++) drive.Frame();
    drive.Do(Format("visit {} {}", scene, place));
    FinishDrawing();
    double triangles = DriverSeconds(":gl0"), pixels = DriverSeconds("llvmpipe-");
    for (auto _ : state) {
        drive.Frame();
        Window::Present();
    }
    FinishDrawing();
    auto frames = static_cast<double>(state.iterations());
    state.counters["for triangles (ms)"] = (DriverSeconds(":gl0") - triangles) * 1000 / frames;
    state.counters["for pixels (ms)"] = (DriverSeconds("llvmpipe-") - pixels) * 1000 / frames;
    CountDraws(state, drive);
    state.SetLabel(place);
}

static void GalleryFrame(benchmark::State& state) {
    static constexpr const char* Places[] = {"Camp", "Board", "Hearth", "Bay", "Lagoon", "Overview"};
    DrawFrames(state, "Gallery", Places[state.range(0)], 1);
}
BENCHMARK(GalleryFrame)
    ->DenseRange(0, 5)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

static void FirstIslandFrame(benchmark::State& state) {
    static constexpr const char* Places[] = {"Jetty",   "Market", "Grove", "Lagoon",
                                             "Hilltop", "Wreck",  "Reef"};
    DrawFrames(state, "Island1", Places[state.range(0)], 2);
}
BENCHMARK(FirstIslandFrame)
    ->DenseRange(0, 6)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

// The place where players arrive on the other islands.
static void OtherIslandFrame(benchmark::State& state) {
    DrawFrames(state, Format("Island{}", state.range(0)).c_str(), "", 1);
}
BENCHMARK(OtherIslandFrame)
    ->DenseRange(2, 5)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

static constexpr const char* BusyRound = R"(
# A walk
wait 2
hold w
look 180 0
look -90 0
wait 2
key w 0.1
# A fight in a crowd, with a blast
thing "Submachine Gun" 1
wait 0.3
key e 0.1
wait 0.5
command "/spawn Crab"
command "/spawn Crab"
command "/spawn Crab"
command "/spawn Seagull"
command "/spawn Crab"
command "/spawn Crab"
command "/spawn Crab"
command "/spawn Seagull"
follow Crab
pad rightTrigger 5
follow
thing "Powder Keg" 6
wait 0.5
pad rightTrigger 3
effect particle Smoke 5
wait 1
# Screens, and the third person
key tab 0.1
wait 1
key tab 0.1
wait 0.5
key escape 0.1
wait 1
key escape 0.1
wait 0.5
key p 0.1
wait 1
key escape 0.1
wait 0.5
key h 0.1
wait 1
key escape 0.1
wait 0.5
key c 0.1
wait 2
key c 0.1
# The boat
board 1
wait 0.3
key e 0.1
hold w
wait 2
key w 0.1
key g 0.1
)";

// Play with what takes time: arrivals, crowds, fights, blasts and screens. No frame may take more than 33 ms on 8 idle
// cores. Prints what was done while one did. Each round takes half a minute. Run this benchmark alone.
static void Play(benchmark::State& state, int rounds) {
    static constexpr int Islands = 5;
    static constexpr double Late = 0.033;
    StartedGame game;
    if (!Window::IsOpen()) return state.SkipWithError("no OpenGL ES 3");
    Drive drive(true);
    for (const char* line :
         {"until menu 60", "wait 2", "world Bench", "until player 60", "command \"/godmode\""})
        drive.Do(line);
    std::vector<double> frames;
    auto act = [&](const std::string& line) {
        drive.frames.clear();
        drive.Do(line);
        double slowest = drive.frames.empty() ? 0 : std::ranges::max(drive.frames);
        if (slowest > Late) std::printf("%3.0f ms: %s\n", slowest * 1000, line.c_str());
        std::fflush(stdout);
        frames.insert(frames.end(), drive.frames.begin(), drive.frames.end());
    };
    for (auto _ : state)
        for (int round = 0; round < rounds; round++) {
            act(Format("visit Island{}", round % Islands + 1));
            std::istringstream script(BusyRound);
            for (std::string line; std::getline(script, line);) act(line);
        }
    std::ranges::sort(frames);
    state.counters["late frames"] =
        static_cast<double>(std::ranges::count_if(frames, [](double time) { return time > Late; }));
    state.counters["slowest (ms)"] = frames.back() * 1000;
    state.counters["typical (ms)"] = frames[frames.size() / 2] * 1000;
}
BENCHMARK_CAPTURE(Play, OneMinute, 2)->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime();
BENCHMARK_CAPTURE(Play, TenMinutes, 20)->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime();

// Half a minute in the scene "Gallery", with picture and sound. Ten minutes (--benchmark_repetitions=20) must pass
// without a gap in the sound.
static void GalleryHeard(benchmark::State& state) {
    setenv("SDL_AUDIODRIVER", "dummy", 0); // asks for samples as a sound card does
    GameWorld game;
    if (!Window::OpenHidden(1280, 720)) return state.SkipWithError("no OpenGL ES 3");
    Drive drive(true);
    Visit(game, drive, "Gallery", "Camp");
    Time::SetSteady(false);
    Mixer::OpenDevice();
    drive.Do("wait 2");
    int before = Mixer::Gaps();
    for (auto _ : state) {
        auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (std::chrono::steady_clock::now() < end) {
            drive.Do("key space 0.1");
            drive.Do("key w 0.5");
            drive.Do("look 30 0");
        }
    }
    state.counters["gaps"] = Mixer::Gaps() - before;
}
BENCHMARK(GalleryHeard)->Iterations(1)->Unit(benchmark::kMillisecond)->UseRealTime();

// The time of the game's own thread to find, sort and hand over 2000 visible objects: at most 1.5 ms.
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
    for (int i = 0; i < FirstFrames; i++) FrameLoop::Run(1 / 30.0f);
    for (auto _ : state) {
        for (size_t i = 0; i < objects.size(); i += 4)
            objects[i]->SetRotation(objects[i]->Rotation() * Quat::Euler(0, 1, 0));
        double before = ProcessorSeconds();
        FrameLoop::Run(1 / 30.0f);
        state.SetIterationTime(ProcessorSeconds() - before);
        FinishDrawing();
    }
}
BENCHMARK(DrawObjects)->Unit(benchmark::kMillisecond)->UseManualTime();
