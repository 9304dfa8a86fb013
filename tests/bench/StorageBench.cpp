#include "engine/core/World.h"
#include "engine/data/Record.h"
#include "engine/storage/DataFolder.h"
#include <benchmark/benchmark.h>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <unistd.h>

namespace {
struct Piece {
    RECORD(Piece)
    std::string kind = "Chair";
    int amount = 3;
    float worth = 1.25f;
    bool exists = true;
    Vec3 position{1.5f, 0, -20.125f};
};
struct Pieces {
    RECORD(Pieces)
    std::vector<Piece> pieces = std::vector<Piece>(2100);
};
} // namespace
FIELDS(Piece, kind, amount, worth, exists, position)
FIELDS(Pieces, pieces)

static std::string Folder() {
    std::string folder = std::filesystem::temp_directory_path() / "storage-bench";
    std::filesystem::create_directories(folder);
    return folder;
}

// The others are compared with this: 200 KB are written, flushed and renamed.
static void PlainSave(benchmark::State& bench) {
    std::string path = Folder() + "/plain.txt", temporary = path + ".tmp", content = WriteJson(Pieces());
    for (auto _ : bench) {
        int file = open(temporary.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
        if (write(file, content.data(), content.size()) < 0 || fsync(file) != 0)
            bench.SkipWithError("the disk refuses");
        close(file);
        std::rename(temporary.c_str(), path.c_str());
    }
    bench.counters["bytes"] = static_cast<double>(content.size());
}
BENCHMARK(PlainSave)->Unit(benchmark::kMicrosecond)->UseRealTime();

// At most twice PlainSave.
static void SaveOfRecords(benchmark::State& bench) {
    World world;
    DataFolder::SetPath(Folder());
    Pieces pieces;
    for (auto _ : bench) {
        DataFolder::Write("records.txt", WriteJson(pieces));
        DataFolder::Flush();
    }
}
BENCHMARK(SaveOfRecords)->Unit(benchmark::kMicrosecond)->UseRealTime();

// The time that the same save takes from a frame.
static void FrameWithASave(benchmark::State& bench) {
    World world;
    DataFolder::SetPath(Folder());
    Pieces pieces;
    for (auto _ : bench) DataFolder::Write("records.txt", WriteJson(pieces));
}
BENCHMARK(FrameWithASave)->Unit(benchmark::kMicrosecond)->UseRealTime();
