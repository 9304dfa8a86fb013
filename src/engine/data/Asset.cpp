/*
 * Finds, reads and shares the files of the data folder. Load claims an entry under a mutex, reads
 * and builds the asset with the mutex free, then publishes it and wakes the threads that wait for
 * it. Record assets go through ReadRecordAsset to ReadWithBase, which fills the record from its
 * base file before its own. The cache is one for the whole process.
 */
#include "engine/data/Asset.h"
#include "engine/core/Log.h"
#include <algorithm>
#include <condition_variable>
#include <filesystem>
#include <fstream>
#include <map>
#include <mutex>
#include <sstream>
#include <thread>

namespace fs = std::filesystem;

namespace {
// An entry with neither asset nor loader is one whose load has failed; it stays, so that later
// loads return null at once without reading the file again.
struct Entry {
    std::unique_ptr<Asset> asset;
    std::thread::id loader; // none once it is loaded
};
struct Cache {
    std::string folder = "data";
    std::mutex mutex;
    std::condition_variable loaded;
    std::map<std::string, Entry, std::less<>> entries; // by file name
    std::map<std::thread::id, const Entry*> waiting;   // threads that wait for an asset, which another one loads
};
} // namespace

static Cache& TheCache() {
    static Cache cache;
    return cache;
}

std::string_view Asset::Name() const { return std::string_view(_path).substr(_path.rfind('/') + 1); }

void Assets::SetFolder(std::string folder) { TheCache().folder = std::move(folder); }
const std::string& Assets::Folder() { return TheCache().folder; }

bool Assets::Read(std::string_view name, std::string& text) {
    if (name.starts_with('/') || name.find("..") != std::string_view::npos)
        return false; // nothing outside the folder
    std::ifstream file(fs::path(Folder()) / name, std::ios::binary);
    if (!file) return false;
    std::ostringstream content;
    content << file.rdbuf();
    text = std::move(content).str();
    return true;
}

bool Assets::Read(std::string_view name, Json& json) {
    AssetFile file{.name = std::string(name)};
    return Read(name, file.text) && file.Parse(json);
}

bool AssetFile::Parse(Json& json) const {
    std::string problem = Json::Parse(text, json);
    if (!problem.empty()) LogError("{}: {}", name, problem);
    return problem.empty();
}

// Paths lose the data folder and the suffix: with ".bait.json", "data/Baits/Worm.bait.json"
// becomes "Baits/Worm", the form that Load takes. A missing folder gives an empty list.
std::vector<std::string> Assets::List(std::string_view folder, std::string_view suffix) {
    std::vector<std::string> paths;
    std::error_code error;
    fs::path root = fs::path(Folder()) / folder;
    for (fs::recursive_directory_iterator it(root, error), end; it != end; it.increment(error)) {
        std::string name = it->path().lexically_relative(Folder()).generic_string();
        if (name.ends_with(suffix)) paths.push_back(name.substr(0, name.size() - suffix.size()));
    }
    std::sort(paths.begin(), paths.end());
    return paths;
}

// Whether the thread that loads `entry` waits, directly or through other threads, for an asset that this thread loads.
static bool NeedsThisThread(const Cache& cache, const Entry* entry) {
    // Say this thread loads A and asks for B, while B's loader waits for A: the first step leads
    // from B to A, whose loader is this thread, so waiting would never end. A thread that was
    // notified but hasn't run yet still stands in waiting; its entry has no loader any more, so
    // the chain ends there with false.
    while (entry->loader != std::this_thread::get_id()) {
        auto next = cache.waiting.find(entry->loader);
        if (next == cache.waiting.end()) return false;
        entry = next->second;
    }
    return true;
}

// Two threads that want the same asset at once load it once: the second waits for the first.
Asset* Assets::Load(std::string_view path, const AssetKind& kind) {
    Cache& cache = TheCache();
    AssetFile file{std::string(path), std::string(path) + kind.suffix, {}};
    std::unique_lock lock(cache.mutex);
    // Whoever inserts the entry loads it. References into a std::map outlast other insertions, so
    // entry stays valid while the mutex is free.
    auto [it, isNew] = cache.entries.try_emplace(file.name);
    Entry& entry = it->second;
    auto isLoaded = [&] { return entry.loader == std::thread::id(); };
    if (!isNew) {
        if (isLoaded()) return entry.asset.get();
        if (NeedsThisThread(cache, &entry)) {
            LogError("{} needs itself, by way of what it names", file.name);
            return nullptr;
        }
        cache.waiting[std::this_thread::get_id()] = &entry;
        cache.loaded.wait(lock, isLoaded);
        cache.waiting.erase(std::this_thread::get_id());
        return entry.asset.get();
    }
    entry.loader = std::this_thread::get_id();
    // Building an asset may load others that it names, and those calls take this same mutex.
    lock.unlock();
    std::unique_ptr<Asset> asset;
    try {
        if (Read(file.name, file.text)) asset = kind.load(file);
    } catch (const std::exception& problem) {
        LogError("{} can't be used: {}", file.name, problem.what());
    }
    if (asset) asset->_path = file.path;
    lock.lock();
    entry.asset = std::move(asset);
    entry.loader = {};
    cache.loaded.notify_all();
    return entry.asset.get();
}

Asset* Assets::Add(std::string_view path, const AssetKind& kind, std::unique_ptr<Asset> asset) {
    asset->_path = path;
    std::lock_guard lock(TheCache().mutex);
    // An entry that a failed load left null is filled here, so later loads find the asset.
    Entry& entry = TheCache().entries[std::string(path) + kind.suffix];
    if (entry.asset) return entry.asset.get(); // another thread has made the same
    entry = {std::move(asset), {}};
    return entry.asset.get();
}

bool ReadRecordAsset(const RecordType& type, void* record, const AssetFile& file) {
    Json json;
    ReadContext context(file.name);
    return file.Parse(json) && ReadWithBase(type, record, json, context, file.name.substr(file.path.size()));
}

bool ReadWithBase(const RecordType& type, void* record, const Json& json, ReadContext& context,
                  std::string_view suffix, int depth) {
    static constexpr int Deepest = 4;
    if (const Json& base = json["base"]; base.Exists()) {
        std::string file = base.Text() + std::string(suffix);
        // Circles are found by counting: a file may have four bases behind it, and a fifth is
        // taken for a circle.
        if (depth == Deepest) return context.Report(base, "these are based on each other in a circle");
        Json other;
        if (!Assets::Read(file, other))
            return context.Report(base, "there is no " + file + " that can be used");
        // Mistakes in the base are reported under its own name.
        ReadContext otherContext(file);
        if (!ReadWithBase(type, record, other, otherContext, suffix, depth + 1)) return false;
    }
    // Comes last, so the fields of this file replace those of its base.
    return type.Read(record, json, context);
}
