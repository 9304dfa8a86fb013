/*
 * Keeps byte strings in files named by kind and key below the user's cache folder. WriteCache puts
 * a hash in front of the content and moves the finished file into place. ReadCache accepts a file
 * only if the hash fits, and renews its time, by which TidyCache picks what to delete. Failures
 * aren't reported: a read returns false, and a write just ends.
 */
#include "engine/data/Cache.h"
#include "engine/core/Format.h"
#include "engine/core/UserFolder.h"
#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <unistd.h>

namespace fs = std::filesystem;

// A file's time tells when it was last used. It is renewed once a day.
static constexpr std::chrono::hours Day{24}, LongestRest = 30 * Day;

static fs::path CacheFolder() {
    std::string folder = UserFolder("XDG_CACHE_HOME", ".cache");
    return folder.empty() ? fs::path() : fs::path(folder) / "five-islands";
}

static fs::path FileFor(std::string_view kind, uint64_t key) {
    fs::path folder = CacheFolder();
    return folder.empty() ? folder : folder / kind / Format("{}", key);
}

static bool IsOlder(const fs::path& file, std::chrono::hours age) {
    std::error_code error;
    auto used = fs::last_write_time(file, error);
    // A file whose time can't be read counts as not old, so it is neither deleted nor renewed.
    return !error && fs::file_time_type::clock::now() - used > age;
}

void TidyCache() {
    std::error_code error;
    std::vector<fs::path> old;
    for (fs::recursive_directory_iterator entry(CacheFolder(), error), end; !error && entry != end;
         entry.increment(error))
        if (std::error_code unreadable; entry->is_regular_file(unreadable) && IsOlder(*entry, LongestRest))
            old.push_back(*entry);
    for (const fs::path& file : old) fs::remove(file, error);
}

// A cache file begins with the hash of its content, which shows whether the file is complete.
bool ReadCache(std::string_view kind, uint64_t key, std::string& bytes) {
    fs::path path = FileFor(kind, key);
    std::error_code error;
    if (!fs::is_regular_file(path, error)) return false; // a folder can be opened like a file
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    std::streamoff size = file.tellg();
    uint64_t hash = 0;
    // tellg gives -1 when the file didn't open. This check must come before the subtraction below,
    // which would wrap around for a size under eight.
    if (!file || size < static_cast<std::streamoff>(sizeof hash)) return false;
    std::string content(static_cast<size_t>(size) - sizeof hash, '\0');
    file.seekg(0);
    file.read(reinterpret_cast<char*>(&hash), sizeof hash);
    file.read(content.data(), static_cast<std::streamsize>(content.size()));
    if (!file || HashBytes(content) != hash) return false;
    if (IsOlder(path, Day)) fs::last_write_time(path, fs::file_time_type::clock::now(), error);
    bytes = std::move(content);
    return true;
}

void WriteCache(std::string_view kind, uint64_t key, std::string_view bytes) {
    static std::atomic<int> count = 0;
    fs::path path = FileFor(kind, key), temporary = path;
    if (path.empty()) return;
    // The process id and the counter give each write a name of its own, so two writers of one key
    // don't mix their bytes; the rename then replaces the old file in one step.
    temporary += Format(".{}-{}", getpid(), count++);
    std::error_code error;
    fs::create_directories(path.parent_path(), error);
    uint64_t hash = HashBytes(bytes);
    std::ofstream file(temporary, std::ios::binary);
    file.write(reinterpret_cast<const char*>(&hash), sizeof hash);
    file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    // Hands over what is still buffered, so only now does the state of the stream tell whether the
    // writing worked.
    file.close();
    if (file) fs::rename(temporary, path, error);
    if (!file || error) fs::remove(temporary, error);
}

// Each step can be undone, so texts that differ in one place never collide.
uint64_t HashBytes(std::string_view bytes, uint64_t seed) {
    uint64_t hash = seed ^ bytes.size() * 0x9E3779B97F4A7C15;
    auto mix = [&hash](uint64_t word) {
        hash = (hash ^ word) * 0xD6E8FEB86659FD93;
        hash ^= hash >> 32;
    };
    for (; bytes.size() >= sizeof hash; bytes.remove_prefix(sizeof hash)) {
        uint64_t word;
        std::memcpy(&word, bytes.data(), sizeof word);
        mix(word);
    }
    uint64_t rest = 0;
    std::copy(bytes.begin(), bytes.end(), reinterpret_cast<char*>(&rest));
    // Up to seven bytes remain, padded with zeros: 11 bytes make one word and a rest of three. The
    // padding alone would make "a" and "a\0" alike; the size in the starting value tells them
    // apart.
    mix(rest);
    mix(seed);
    return hash;
}
