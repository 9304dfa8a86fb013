#include "engine/core/World.h"
#include "engine/net/NetComponent.h"
#include "engine/net/Network.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include <benchmark/benchmark.h>
#include <filesystem>
#include <fstream>

static constexpr uint16_t Port = 29871;

namespace {
class Echo : public NetComponent {
    COMPONENT(Echo, NetComponent)
public:
    Sync<int> _hp{this, 0, 10};
    Sync<Vec3> _place{this, 1};
    Sync<Ref<Echo>> _next{this, 2};
    ServerCall<int, Vec3> Ask{this, 0, From::Anyone, &Echo::HandleAsk};
    TargetCall<int> Answer{this, 1, &Echo::HandleAnswer};
    int answers = 0;

private:
    void HandleAsk(Connection sender, int question, Vec3) { Answer(sender, question); }
    void HandleAnswer(int) { answers++; }
};

// A host and a client with real sockets between them, in one thread.
struct Pair {
    World client, host;
    std::string before = Assets::Folder();

    explicit Pair(int objects) {
        std::string folder = std::filesystem::temp_directory_path() / "net-bench";
        std::filesystem::create_directories(folder);
        std::ofstream(folder + "/Echo.object.json") << R"({"components": {"Echo": {}}})";
        Assets::SetFolder(folder);
        Network::StartServer(Port);
        Echo* last = nullptr;
        for (int i = 0; i < objects; i++) {
            Echo* echo = Instantiate(Assets::Load<Template>("Echo"))->Get<Echo>();
            echo->_hp = i;
            echo->_next = last;
            Network::Spawn(&echo->object);
            last = echo;
        }
        Frame();
    }
    ~Pair() { Assets::SetFolder(before); }

    void Frame() {
        host.MakeCurrent();
        FrameLoop::Run(0.01f);
        client.MakeCurrent();
        FrameLoop::Run(0.01f);
    }
    void Join() {
        client.MakeCurrent();
        Network::StartClient("localhost", Port);
        while (!Network::IsClient()) Frame();
        host.MakeCurrent();
        for (Connection guest : Network::Connections())
            Network::TakeSeat(guest); // or the host would end the visit
        client.MakeCurrent();
    }
};
} // namespace
FIELDS(Echo)

// At least 200,000 calls per second, from the client to the host and back.
static void RemoteCallAndBack(benchmark::State& bench) {
    constexpr int Calls = 1000; // per frame
    Pair pair(1);
    pair.Join();
    Echo* echo = Scenes::FindFirst<Echo>();
    for (auto _ : bench) {
        for (int i = 0; i < Calls; i++) echo->Ask(i, {1, 2, 3});
        for (echo->answers = 0; echo->answers < Calls;) pair.Frame();
    }
    bench.SetItemsProcessed(bench.iterations() * Calls);
}
BENCHMARK(RemoteCallAndBack)->Unit(benchmark::kMillisecond);

// At most 100 ms.
static void ThousandObjectsReachAJoiner(benchmark::State& bench) {
    Pair pair(1000);
    for (auto _ : bench) {
        pair.Join();
        if (Scenes::FindAll<Echo>().size() != 1000) bench.SkipWithError("some are missing");
        bench.PauseTiming();
        Network::StopClient();
        pair.Frame();
        bench.ResumeTiming();
    }
}
BENCHMARK(ThousandObjectsReachAJoiner)->Unit(benchmark::kMillisecond);
