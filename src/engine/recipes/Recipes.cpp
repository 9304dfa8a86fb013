/*
 * Turns recipe files into meshes and images, and builds only what isn't cached yet. The key of a
 * result is a hash of the text of what it is made from, including the recipes it refers to, so a
 * change in a used file leads to a new result. BuildMesh takes one path, while BuildImage has one
 * for paintings and one for drawings that may contain paintings.
 */
#include "engine/recipes/Recipes.h"
#include "engine/core/Log.h"
#include "engine/data/Asset.h"
#include "engine/data/CacheFile.h"
#include "engine/media/MeshData.h"
#include "engine/recipes/MeshBuilder.h"
#include "engine/recipes/MeshRecipe.h"
#include "engine/recipes/Scene.h"
#include "engine/recipes/SvgImage.h"

// Add 1 whenever the same recipe gives another mesh or picture: the number is part of the keys of cached results.
static constexpr uint64_t Version = 3;
static constexpr int MaxImageSize = 4096;

// Serves for both reading and writing, so the order of the calls is the layout of the stored data.
// The number of bones comes before the bones, because the list must have its size before they can
// be read into it.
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

bool BuildMesh(const AssetFile& file, MeshData& mesh) {
    MeshRecipe recipe;
    if (!ReadRecipe(file, MeshRecipe::TypeInfo, &recipe)) return false;
    // The key is the recipe written out again, since that includes the colors and parts from other files.
    mesh = Cached("mesh", HashBytes(WriteJson(recipe), Version), [&] { return Assemble(recipe, file.name); });
    return !mesh.indices.empty();
}

static bool ReadPainting(const AssetFile& file, SceneRecipe& scene) {
    if (!ReadRecipe(file, SceneRecipe::TypeInfo, &scene)) return false;
    // The smaller side is tested against 0 and the larger against the limit, so 5000 x 100 is
    // refused.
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
        // The path ends at the closing quote, which stays in the SVG. What is put in is not
        // searched again, since only the rest is looked at.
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
        // The source of a scene includes its models, so a painting is made again when one of them
        // changes.
        image = Cached("image", HashBytes(SceneSource(scene), Version),
                       [&] { return PaintScene(scene, SceneMesh(scene, file.name)); });
        return true;
    }
    std::string svg = WithPaletteColors(file.text, file.name);
    // The paintings are replaced by their sources here only to get a key. That is cheap, and the
    // text is never drawn.
    std::string source = WithPaintings(svg, file.name, [](const AssetFile& painting) {
        SceneRecipe scene;
        return ReadPainting(painting, scene) ? SceneSource(scene) : "";
    });
    // Runs only when the key isn't known. Now the same places get the painted pictures, which is
    // the slow part.
    image = Cached("image", HashBytes(source, Version), [&] {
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
