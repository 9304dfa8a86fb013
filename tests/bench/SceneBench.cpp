#include "engine/core/World.h"
#include "engine/data/Asset.h"
#include "engine/scene/Component.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Scene.h"
#include <benchmark/benchmark.h>
#include <filesystem>
#include <fstream>

namespace {
class Counter : public Component {
    COMPONENT(Counter, Component)
public:
    int _count = 0;
    Vec3 _place;
    Ref<Object> _other;

protected:
    void OnFrame() override { _count++; }
};
class Idler : public Component {
    COMPONENT(Idler, Component)
    float _value = 0;
};
} // namespace
FIELDS(Counter, _count, _place, _other)
FIELDS(Idler, _value)

// At most 0.1 ms.
static void TenThousandFrameHooks(benchmark::State& bench) {
    World world;
    for (int i = 0; i < 10000; i++) Object::Create("counter")->Add<Counter>();
    FrameLoop::Run(0.01f);
    for (auto _ : bench) FrameLoop::Run(0.01f);
}
BENCHMARK(TenThousandFrameHooks)->Unit(benchmark::kMillisecond);

// The time to read, build and create the scene: at most 100 ms.
static void SceneOfFiveThousandObjects(benchmark::State& bench) {
    std::string folder = std::filesystem::temp_directory_path() / "scene-bench", before = Assets::Folder();
    std::filesystem::create_directories(folder + "/Scenes");
    {
        std::ofstream file(folder + "/Scenes/Big.scene.json");
        file << R"({"objects": [{"name": "top"})";
        for (int i = 0; i < 2500; i++)
            file << R"(,{"name": "thing)" << i << R"(", "position": [1, 2, 3], "rotation": [0, 90, 0],
                "components": {"Counter": {"_count": 3, "_place": [1, 2, 3], "_other": "/top"}, "Idler": {"_value": 2.5}},
                "children": [{"name": "part", "components": {"Idler": {}}}]})";
        file << "]}";
    }
    Assets::SetFolder(folder);
    for (auto _ : bench) {
        World world;
        benchmark::DoNotOptimize(Scenes::LoadNow("Big"));
    }
    Assets::SetFolder(before);
}
BENCHMARK(SceneOfFiveThousandObjects)->Unit(benchmark::kMillisecond);
