#pragma once
#include "engine/data/Cache.h"
#include <cstring>

// Writes a value as plain bytes, and reads it again. A type tells its parts once for both:
//     template<class File> void Exchange(File& file, Mesh& mesh) { file.Value(mesh.radius), file.Items(mesh.indices); }
// The reader needs no checks: the cache only returns files with the right version and hash.
class CacheWriter {
public:
    template<class T> void Value(const T& value) {
        bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
    template<class List> void Items(const List& items) {
        Value(items.size());
        bytes.append(reinterpret_cast<const char*>(items.data()), items.size() * sizeof items[0]);
    }
    std::string bytes;
};

class CacheReader {
public:
    explicit CacheReader(std::string_view bytes) : _bytes(bytes) {}
    template<class T> void Value(T& value) { Take(&value, sizeof value); }
    template<class List> void Items(List& items) {
        size_t count = 0;
        Value(count);
        items.resize(std::min(count, _bytes.size() / sizeof items[0]));
        Take(items.data(), items.size() * sizeof items[0]);
    }

private:
    void Take(void* to, size_t size) {
        size = std::min(size, _bytes.size());
        std::memcpy(to, _bytes.data(), size);
        _bytes.remove_prefix(size);
    }
    std::string_view _bytes;
};

// Returns what `make` has returned for the same key, or calls it now.
template<class Make> auto Cached(std::string_view kind, uint64_t key, Make make) {
    decltype(make()) result;
    std::string bytes;
    if (ReadCache(kind, key, bytes)) {
        CacheReader reader(bytes);
        Exchange(reader, result);
        return result;
    }
    result = make();
    CacheWriter writer;
    Exchange(writer, result);
    WriteCache(kind, key, writer.bytes);
    return result;
}
