#pragma once
#include "engine/data/Record.h"
#include <memory>

// Something read-only from the data folder: a mesh, a sound, a bait's properties. Shared by everyone who
// loads it and never unloaded, so plain pointers to assets are safe.
class Asset {
public:
    virtual ~Asset() = default;
    Asset() = default;
    Asset(const Asset&) = delete;

    const std::string& Path() const { return _path; } // "Baits/Worm"
    std::string_view Name() const;                    // "Worm"

private:
    friend class Assets;
    std::string _path;
};

struct AssetFile {
    std::string path, name; // "Baits/Worm", "Baits/Worm.bait.json"
    std::string text;

    // False, and a line in the log, when the text isn't JSON.
    bool Parse(Json& json) const;
};

// How a class of assets comes from its files; each such class has one as `static const AssetKind Kind`.
struct AssetKind {
    const char* suffix; // ".mesh.json"
    // Reports mistakes; returns null when nothing usable is left. May run on a loader's thread.
    std::unique_ptr<Asset> (*load)(const AssetFile& file);
    // What fields hold when they name an asset that isn't there; none: they stay as they were.
    Asset& (*standIn)() = nullptr;
};

class Assets {
public:
    // Where assets lie; "data" unless a test says otherwise.
    static void SetFolder(std::string folder);
    static const std::string& Folder();

    // `path` has no suffix. Returns null, without a log line, when there is no such file.
    template<class T> static T* Load(std::string_view path) { return static_cast<T*>(Load(path, T::Kind)); }
    // All assets in a folder and its subfolders, in byte order of their paths, which is the same on every machine.
    template<class T> static std::vector<T*> LoadAll(std::string_view folder) {
        std::vector<T*> assets;
        for (const std::string& path : List(folder, T::Kind.suffix))
            if (T* asset = Load<T>(path)) assets.push_back(asset);
        return assets;
    }
    // Adds an asset that code has made, so that Load finds it under `path`. If the path is taken, the older asset stays
    // and is returned.
    template<class T> static T* Add(std::string_view path, std::unique_ptr<T> asset) {
        return static_cast<T*>(Add(path, T::Kind, std::move(asset)));
    }

    static std::vector<std::string> List(std::string_view folder, std::string_view suffix);
    // The content of a file of the data folder; false when there is none that can be read.
    static bool Read(std::string_view name, std::string& text);
    static bool Read(std::string_view name, Json& json);

private:
    static Asset* Load(std::string_view path, const AssetKind& kind);
    static Asset* Add(std::string_view path, const AssetKind& kind, std::unique_ptr<Asset> asset);
};

template<class T>
concept IsAsset = std::derived_from<T, Asset>;

// Fields hold assets as plain pointers and name them by path.
template<IsAsset T> struct ValueTraits<T*> {
    static bool Read(T*& value, const Json& json, ReadContext& context) {
        if (json.GetKind() == Json::Kind::Text && json.Text().empty()) {
            value = nullptr;
            return true;
        }
        T* asset = json.GetKind() == Json::Kind::Text ? Assets::Load<T>(json.Text()) : nullptr;
        if (!asset) {
            context.Report(json, "there is no " + json.Text() + T::Kind.suffix);
            if (!T::Kind.standIn) return false;
            asset = static_cast<T*>(&T::Kind.standIn());
        }
        value = asset;
        return true;
    }
    static void Write(T* const& value, JsonWriter& writer) { writer.Text(value ? value->Path() : ""); }
    static void Preload(const Json& json) { Assets::Load<T>(json.Text()); }
};

// An asset that is just a record of fields:
//     class BaitInfo : public Asset { RECORD_ASSET(BaitInfo, ".bait.json") public: int Cost = 0; };
//     FIELDS(BaitInfo, Cost)
#define RECORD_ASSET(Type, Suffix)                                                                           \
public:                                                                                                      \
    RECORD(Type)                                                                                             \
    static inline const AssetKind Kind{Suffix, [](const AssetFile& file) -> std::unique_ptr<Asset> {         \
                                           auto asset = std::make_unique<Type>();                            \
                                           return ReadRecordAsset(TypeInfo, asset.get(), file)               \
                                                      ? std::move(asset)                                     \
                                                      : nullptr;                                             \
                                       }};                                                                   \
                                                                                                             \
private:

bool ReadRecordAsset(const RecordType& type, void* record, const AssetFile& file);
// Reads a file that may name another one as its "base" (a field of the record), and then only holds what is different.
bool ReadWithBase(const RecordType& type, void* record, const Json& json, ReadContext& context,
                  std::string_view suffix, int depth = 0);
