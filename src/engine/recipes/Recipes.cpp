#include "engine/recipes/Recipes.h"
#include "engine/core/Log.h"
#include "engine/data/Asset.h"
#include "engine/data/Cache.h"
#include "engine/media/MeshData.h"
#include "engine/recipes/MeshBuilder.h"
#include "engine/recipes/MeshRecipe.h"
#include "engine/recipes/Scene.h"
#include "engine/recipes/SvgImage.h"
#include <cstring>

// Add 1 whenever the same recipe gives another mesh or picture: the number is part of the keys of cached results.
static constexpr uint64_t Version = 3;
static constexpr int MaxImageSize = 4096;

namespace {
// Writes a result as plain bytes. The reader needs no checks: the cache only returns files with the right version and
// hash.
class Writer {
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
class Reader {
public:
    explicit Reader(std::string_view bytes) : _bytes(bytes) {}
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
} // namespace

template<class File> static void Exchange(File& file, MeshData& mesh) {
    file.Items(mesh.vertices);
    file.Items(mesh.indices);
    size_t bones = mesh.bones.size();
    file.Value(bones);
    mesh.bones.resize(bones);
    for (MeshData::Bone& bone : mesh.bones) {
        file.Items(bone.name);
        file.Value(bone.parent);
        file.Value(bone.position);
        file.Value(bone.rotation);
    }
}

template<class File> static void Exchange(File& file, Image& image) {
    file.Value(image.width);
    file.Value(image.height);
    file.Items(image.pixels);
}

template<class T, class Make>
static void Remember(std::string_view kind, std::string_view recipe, T& result, Make make) {
    uint64_t key = HashBytes(recipe, Version);
    std::string bytes;
    if (ReadCache(kind, key, bytes)) {
        Reader reader(bytes);
        Exchange(reader, result);
        return;
    }
    result = make();
    Writer writer;
    Exchange(writer, result);
    WriteCache(kind, key, writer.bytes);
}

bool BuildMesh(const AssetFile& file, MeshData& mesh) {
    MeshRecipe recipe;
    if (!ReadRecipe(file, MeshRecipe::TypeInfo, &recipe)) return false;
    // The key is the recipe written out again, since that includes the colors and parts from other files.
    Remember("mesh", WriteJson(recipe), mesh, [&] { return Assemble(recipe, file.name); });
    return !mesh.indices.empty();
}

static bool ReadPainting(const AssetFile& file, SceneRecipe& scene) {
    if (!ReadRecipe(file, SceneRecipe::TypeInfo, &scene)) return false;
    if (std::min(scene.width, scene.height) > 0 && std::max(scene.width, scene.height) <= MaxImageSize)
        return true;
    LogError("{}: width and height must be from 1 to {}", file.name, MaxImageSize);
    return false;
}

// Calls `replace(file)` for each "painting:Paintings/Harbor" in an SVG, and puts what it returns in its place.
template<class Replace>
static std::string WithPaintings(std::string_view svg, std::string_view user, Replace replace) {
    static constexpr std::string_view mark = "painting:";
    std::string out;
    for (size_t at; (at = svg.find(mark)) != std::string_view::npos;) {
        out += svg.substr(0, at);
        svg.remove_prefix(at + mark.size());
        std::string path(svg.substr(0, svg.find('"')));
        svg.remove_prefix(path.size());
        AssetFile file{path, path + ".painting.json", {}};
        if (Assets::Read(file.name, file.text))
            out += replace(file);
        else
            LogWarning("{}: there is no {}", user, file.name);
    }
    return out.append(svg);
}

bool BuildImage(const AssetFile& file, Image& image) {
    if (file.name.ends_with(".painting.json")) {
        SceneRecipe scene;
        if (!ReadPainting(file, scene)) return false;
        Remember("image", SceneSource(scene), image,
                 [&] { return PaintScene(scene, SceneMesh(scene, file.name)); });
        return true;
    }
    std::string svg = WithPaletteColors(file.text, file.name);
    std::string source = WithPaintings(svg, file.name, [](const AssetFile& painting) {
        SceneRecipe scene;
        return ReadPainting(painting, scene) ? SceneSource(scene) : "";
    });
    Remember("image", source, image, [&] {
        Image drawn;
        DrawSvg(WithPaintings(svg, file.name,
                              [](const AssetFile& painting) {
                                  SceneRecipe scene;
                                  if (!ReadPainting(painting, scene)) return std::string();
                                  return EmbeddedImage(PaintScene(scene, SceneMesh(scene, painting.name)));
                              }),
                file.name, drawn);
        return drawn;
    });
    return image.width > 0;
}
