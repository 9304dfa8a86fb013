/*
 * Gathers the models of a scene into one mesh and paints it. SceneSource and SceneMesh walk over
 * the same figures, terrain and plants, one for the cache key and the other for the triangles, so
 * a new kind of content has to be added to both. PaintScene takes one sample per pixel from a
 * Painter, refines the pixels at edges, adds bloom and at last turns the linear light into the
 * colors of an image.
 */
#include "engine/recipes/Scene.h"
#include "engine/core/Log.h"
#include "engine/core/Parallel.h"
#include "engine/math/Math.h"
#include "engine/media/MeshData.h"
#include "engine/recipes/Mesh.h"
#include "engine/recipes/MeshBuilder.h"
#include "engine/recipes/Painter.h"
#include "engine/recipes/Pose.h"
#include "engine/recipes/Recipes.h"
#include "engine/recipes/Terrain.h"
#include "engine/recipes/TerrainRecipe.h"
#include <set>

FIELDS(LampRecipe, at, color, reach)
FIELDS(FigureRecipe, model, at, turn, scale, pose)
FIELDS(SceneRecipe, width, height, terrain, figures, parts, eye, look, fov, sun, sunColor, sunlight, skylight,
       sky, clouds, haze, bloom, water, shallow, deep, waves, lamps)

static constexpr int FineSteps = 3;          // a pixel with an edge in it gets FineSteps * FineSteps samples
static constexpr int WaterSteps = 2;         // a pixel of water gets WaterSteps * WaterSteps samples
static constexpr float EdgeContrast = 0.06f; // neighbours that differ by more than this have an edge between them

// The inverse of ToLinear in the painter. The two parts of the curve meet at 0.0031308, which
// gives about 0.04045.
static float FromLinear(float v) {
    return v <= 0.0031308f ? v * 12.92f : 1.055f * std::pow(v, 1 / 2.4f) - 0.055f;
}

// The indices are moved behind the vertices that are already there. One scale for all axes means
// that normals only need the rotation. The two meshes must not be the same one, as the lists grow
// while the other is read.
static void Append(MeshData& mesh, const MeshData& other, const Terrain::Pose& pose) {
    auto first = static_cast<uint32_t>(mesh.vertices.size());
    for (uint32_t index : other.indices) mesh.indices.push_back(first + index);
    for (MeshData::Vertex vertex : other.vertices) {
        vertex.position = pose.position + pose.rotation * vertex.position * pose.scale;
        vertex.normal = pose.rotation * vertex.normal;
        mesh.vertices.push_back(vertex);
    }
}

std::string SceneSource(const SceneRecipe& scene) {
    std::string source = WriteJson(scene);
    std::set<std::string> models;
    // A set names each model once and in a fixed order, so the source doesn't grow when a model
    // stands in many places.
    for (const FigureRecipe& figure : scene.figures) models.insert(figure.model);
    AssetFile file{scene.terrain, scene.terrain + ".terrain.json", {}};
    if (TerrainRecipe terrain; !scene.terrain.empty() && Assets::Read(file.name, file.text)) {
        ReadRecordAsset(TerrainRecipe::TypeInfo, &terrain, file);
        source += WriteJson(terrain);
        for (const PlantRecipe& plant : terrain.plants)
            models.insert(plant.models.begin(), plant.models.end());
        for (const PlaceRecipe& place : terrain.places) models.insert(place.model);
    }
    for (const std::string& model : models) {
        MeshRecipe recipe;
        file.name = model + ".mesh.json";
        if (Assets::Read(file.name, file.text)) ReadRecipe(file, MeshRecipe::TypeInfo, &recipe);
        // A model that can't be read still adds the text of an empty recipe, so the source changes
        // once its file has content.
        source += WriteJson(recipe);
    }
    return source;
}

// A model that can't be built is reported, and the scene is painted without it.
static MeshData BuildNamed(const std::string& model, std::string_view user) {
    AssetFile file{model, model + ".mesh.json", {}};
    MeshData mesh;
    if (!Assets::Read(file.name, file.text) || !BuildMesh(file, mesh))
        LogWarning("{}: there is no {}", user, file.name);
    return mesh;
}

MeshData SceneMesh(const SceneRecipe& scene, std::string_view file) {
    MeshData mesh = Assemble({{}, scene.parts}, file);
    for (const FigureRecipe& figure : scene.figures)
        Append(mesh, Posed(BuildNamed(figure.model, file), figure.pose),
               {figure.at, Quat::Euler(figure.turn), figure.scale});
    if (scene.terrain.empty()) return mesh;
    const auto* terrain = Assets::Load<Terrain>(scene.terrain);
    if (!terrain) {
        LogWarning("{}: terrain: there is no {}.terrain.json", file, scene.terrain);
        return mesh;
    }
    for (const auto& chunk : terrain->Chunks()) Append(mesh, chunk->Data(), {});
    for (const Terrain::Growth& growth : terrain->Growths()) {
        // Built once for all its places, since a plant may stand in many.
        MeshData grown = BuildNamed(growth.model, scene.terrain);
        for (const Terrain::Pose& pose : growth.poses) Append(mesh, grown, pose);
    }
    return mesh;
}

// Calls `paint(y)` for all rows, on all cores.
template<class Paint> static void ForRows(int height, Paint paint) {
    // Several rows run at the same time, so `paint` may only write to what belongs to its own row.
    InParallel(height, std::thread::hardware_concurrency(), paint);
}

// Lets bright places shine into their surroundings.
static void Bloom(std::vector<Color>& colors, int width, int height, float strength) {
    // The radius follows the height, so a picture looks alike in any size: 1080 rows give 27
    // pixels.
    int radius = std::max(height / 40, 1);
    std::vector<Color> bright(colors.size(), Color::Clear), blurred = bright;
    for (size_t i = 0; i < colors.size(); i++) {
        auto over = [](float v) { return std::clamp(v - 0.9f, 0.0f, 4.0f); };
        // Only what is brighter than 0.9 shines. The alpha is 0, so that bloom doesn't make a
        // clear background solid.
        bright[i] = {over(colors[i].r), over(colors[i].g), over(colors[i].b), 0};
    }
    // Three running means in each direction blur nearly like a bell curve.
    for (int pass = 0; pass < 6; pass++) {
        // Even passes run along the rows and odd ones along the columns: `step` leads to the next
        // pixel of a line and `next` to the next line.
        int lines = pass % 2 == 0 ? height : width, length = pass % 2 == 0 ? width : height;
        int step = pass % 2 == 0 ? 1 : width, next = pass % 2 == 0 ? width : 1;
        ForRows(lines, [&](int line) {
            const Color* from = bright.data() + ptrdiff_t(line) * next;
            Color* to = blurred.data() + ptrdiff_t(line) * next;
            Color sum = Color::Clear;
            auto at = [&](int i) { return from[ptrdiff_t(std::clamp(i, 0, length - 1)) * step]; };
            // The sum slides along the line, so the cost doesn't depend on the radius. It starts
            // one pixel short, because the loop adds the newest before it writes and takes off the
            // oldest afterwards: with radius 1, pixel 0 is the mean of -1, 0 and 1. Places outside
            // the line repeat its end.
            for (int i = -radius; i < radius; i++) sum = sum + at(i);
            for (int i = 0; i < length; i++) {
                sum = sum + at(i + radius);
                to[ptrdiff_t(i) * step] = sum * (1 / static_cast<float>(2 * radius + 1));
                sum = sum + at(i - radius) * -1;
            }
        });
        std::swap(bright, blurred);
    }
    for (size_t i = 0; i < colors.size(); i++) colors[i] = colors[i] + bright[i] * strength;
}

// Light that is too bright for the picture fades into white instead of being cut off.
static float Film(float v) {
    static constexpr float knee = 0.7f;
    v = std::max(v, 0.0f);
    // Up to 0.7 nothing changes. Above it 1 becomes 0.89 and 2 becomes 0.996, so the result
    // doesn't pass 1. The curve starts with a slope of 1, which leaves no visible bend.
    return v < knee ? v : knee + (1 - knee) * (1 - std::exp(-(v - knee) / (1 - knee)));
}

static bool Differs(Color a, Color b) {
    auto difference = [](float p, float q) {
        // Roots weigh dark tones more, as the eye does. In gray, 0.01 and 0.02 differ by 0.12 in
        // sum and make an edge, while 0.81 and 0.82 differ by only 0.02.
        return std::abs(std::sqrt(Clamp01(p)) - std::sqrt(Clamp01(q)));
    };
    return difference(a.r, b.r) + difference(a.g, b.g) + difference(a.b, b.b) + std::abs(a.a - b.a) >
           EdgeContrast;
}

Image PaintScene(const SceneRecipe& scene, const MeshData& mesh) {
    int width = scene.width, height = scene.height;
    Painter painter(scene, mesh);
    struct Sample {
        Color color;
        bool isWater;
    };
    // The mean of `steps` * `steps` samples in a pixel.
    auto sample = [&](int x, int y, int steps) {
        Sample sum{Color::Clear, false};
        for (int s = 0; s < steps * steps; s++) {
            auto place = [&](int pixel, int step) {
                // Samples lie in the middle of equal parts: pixel 10 with 3 steps is sampled at
                // 10.17, 10.5 and 10.83.
                return static_cast<float>(pixel) +
                       (static_cast<float>(step) + 0.5f) / static_cast<float>(steps);
            };
            float top = static_cast<float>(height) / 2, right = static_cast<float>(width) / 2;
            // Both axes are divided by half the height, so that shapes keep their proportions and
            // a wide picture shows more at the sides. Row 0 gets a y near -1, the bottom of the
            // view.
            Color color = painter.Sample(
                {(place(x, s % steps) - right) / top, (place(y, s / steps) - top) / top}, sum.isWater);
            // Single samples that are very bright would leave dots.
            auto soft = [&](float part) { return steps > 1 ? std::min(part, 3.0f) : part; };
            sum.color = sum.color + Color{soft(color.r), soft(color.g), soft(color.b), color.a};
        }
        sum.color = sum.color * (1 / static_cast<float>(steps * steps));
        return sum;
    };
    std::vector<Sample> first(size_t(width) * height);
    ForRows(height, [&](int y) {
        for (int x = 0; x < width; x++) first[size_t(y) * width + x] = sample(x, y, 1);
    });
    // The second pass reads only `first` and writes only here. Refining in place would let a row
    // compare itself with pixels that are already changed, depending on which thread came first.
    std::vector<Color> colors(first.size());
    ForRows(height, [&](int y) {
        for (int x = 0; x < width; x++) {
            size_t i = size_t(y) * width + x;
            // Only a pixel with water on all sides gets the fewer samples; one at a shore is
            // refined fully.
            bool differs = false, isWater = first[i].isWater;
            for (auto [beside, exists] : {std::pair{i - 1, x > 0},
                                          {i + 1, x + 1 < width},
                                          {i - width, y > 0},
                                          {i + width, y + 1 < height}}) {
                // The index of a neighbour outside the picture may wrap round or lie in another
                // row, so it must not be used.
                if (!exists) continue;
                differs = differs || Differs(first[i].color, first[beside].color);
                isWater = isWater && first[beside].isWater;
            }
            colors[i] = differs ? sample(x, y, isWater ? WaterSteps : FineSteps).color : first[i].color;
        }
    });
    if (scene.bloom > 0) Bloom(colors, width, height, scene.bloom);

    Image image(width, height);
    for (size_t i = 0; i < colors.size(); i++) {
        Color c = colors[i];
        // Clear samples add neither color nor alpha, so the color is divided by the alpha: if half
        // the samples show 0.6, the mean is 0.3 with alpha 0.5, which gives 0.6 again.
        auto part = [&](float v) { return FromLinear(Film(v / c.a)); };
        if (c.a > 0) image.pixels[i] = ToPixel({part(c.r), part(c.g), part(c.b), c.a});
    }
    return image;
}
