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

// Part of the keys of kept results: one more whenever the same recipe gives another mesh or picture.
static constexpr uint64_t Version = 1;
static constexpr int MaxImageSize = 4096;

namespace {
struct ImageRecipe {
    RECORD(ImageRecipe)
    int width = 256, height = 256;
    std::vector<SceneRecipe> scenes; // side by side
};

// Results as plain bytes. What is read was written by the same version of the game and has kept its hash.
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

FIELDS(ImageRecipe, width, height, scenes)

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
    if (!ReadRecipe(file.name, file.text, MeshRecipe::TypeInfo, &recipe)) return false;
    // Written out again, the recipe has the colors and the parts that it takes from elsewhere.
    Remember("mesh", WriteJson(recipe), mesh, [&] { return Assemble(recipe, file.name); });
    return !mesh.indices.empty();
}

static Image PaintScenes(const ImageRecipe& recipe, std::string_view file) {
    Image whole(recipe.width, recipe.height);
    int count = static_cast<int>(recipe.scenes.size()), width = recipe.width / std::max(count, 1);
    for (int i = 0; i < count; i++) {
        const SceneRecipe& scene = recipe.scenes[i];
        Image part = PaintScene(scene, SceneMesh(scene, file), width, recipe.height);
        for (int y = 0; y < recipe.height; y++) std::copy_n(&part.At(0, y), width, &whole.At(i * width, y));
    }
    return whole;
}

bool BuildImage(const AssetFile& file, Image& image) {
    if (file.name.ends_with(".svg")) {
        std::string svg = WithPaletteColors(file.text, file.name);
        Remember("image", svg, image, [&] {
            Image drawn;
            DrawSvg(svg, file.name, drawn);
            return drawn;
        });
    } else if (ImageRecipe recipe; ReadRecipe(file.name, file.text, ImageRecipe::TypeInfo, &recipe)) {
        if (recipe.width < 1 || recipe.height < 1 || recipe.width > MaxImageSize ||
            recipe.height > MaxImageSize) {
            LogError("{}: width and height must be from 1 to {}", file.name, MaxImageSize);
            return false;
        }
        std::string source = WriteJson(recipe);
        for (const SceneRecipe& scene : recipe.scenes) source += SceneSource(scene);
        Remember("image", source, image, [&] { return PaintScenes(recipe, file.name); });
    }
    return image.width > 0;
}
