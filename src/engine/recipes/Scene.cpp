#include "engine/recipes/Scene.h"
#include "engine/core/Log.h"
#include "engine/math/Math.h"
#include "engine/media/MeshData.h"
#include "engine/recipes/MeshBuilder.h"
#include "engine/recipes/Noise.h"
#include "engine/recipes/Pose.h"
#include "engine/recipes/Recipes.h"
#include "engine/recipes/Terrain.h"
#include "engine/recipes/TerrainRecipe.h"
#include "engine/recipes/TriangleTree.h"
#include <atomic>
#include <set>
#include <thread>

FIELDS(LampRecipe, at, color, reach)
FIELDS(FigureRecipe, model, at, turn, scale, pose)
FIELDS(SceneRecipe, terrain, figures, parts, eye, look, fov, sun, sunColor, sunlight, skylight, sky, clouds,
       haze, bloom, water, shallow, deep, waves, lamps)

static constexpr float Far = 1e5f;
static constexpr int FineSteps = 3;          // pixels with edges in them are sampled as squares of this size
static constexpr int WaterSteps = 2;         // and water, which is restless everywhere, like this
static constexpr float EdgeContrast = 0.06f; // how different neighbours must be for that

namespace {
// Light is added up in linear colors; the fourth part is the opacity.
class Painter {
public:
    Painter(const SceneRecipe& scene, const MeshData& mesh);

    // What is seen in a direction; `at` is 0 in the middle of the picture, 1 at its top.
    Color Sample(Vec2 at, bool& isWater) const;
    bool SeesWater(Vec2 at) const;

private:
    Color Sky(Vec3 direction) const;
    Color Trace(Vec3 from, Vec3 direction) const;
    Color Surface(Vec3 from, Vec3 direction, const TriangleTree::Hit& hit) const;
    Color Water(Vec3 at, Vec3 direction, float distance, float ground) const;
    Color InHaze(Color color, Vec3 direction, float distance) const;

    const SceneRecipe& _scene;
    const MeshData& _mesh;
    TriangleTree _tree;
    std::vector<Color> _colors; // of the vertices
    std::vector<Color> _sky;
    Vec3 _sun, _forward, _right, _up;
    Color _sunColor, _shallow, _deep, _skyMean;
};
} // namespace

static float ToLinear(float v) { return v <= 0.04045f ? v / 12.92f : std::pow((v + 0.055f) / 1.055f, 2.4f); }
static float FromLinear(float v) {
    return v <= 0.0031308f ? v * 12.92f : 1.055f * std::pow(v, 1 / 2.4f) - 0.055f;
}
static Color ToLinear(Color c) { return {ToLinear(c.r), ToLinear(c.g), ToLinear(c.b), c.a}; }

static Color Gradient(const std::vector<Color>& colors, float place) {
    if (colors.size() == 1) return colors[0];
    float at = Clamp01(place) * static_cast<float>(colors.size() - 1);
    auto first = std::min(static_cast<size_t>(at), colors.size() - 2);
    return LerpUnclamped(colors[first], colors[first + 1], at - static_cast<float>(first));
}

Painter::Painter(const SceneRecipe& scene, const MeshData& mesh)
    : _scene(scene), _mesh(mesh), _tree(mesh), _sun(scene.sun.Normalized()),
      _sunColor(ToLinear(scene.sunColor) * scene.sunlight), _shallow(ToLinear(scene.shallow)),
      _deep(ToLinear(scene.deep)) {
    for (const MeshData::Vertex& vertex : mesh.vertices) {
        auto part = [](uint8_t v) { return ToLinear(static_cast<float>(v) / 255); };
        _colors.push_back({part(vertex.color.r), part(vertex.color.g), part(vertex.color.b), 1});
    }
    for (Color color : scene.sky.colors) _sky.push_back(ToLinear(color));
    _skyMean = _sky.empty() ? Color{0.75f, 0.86f, 1, 1} : Gradient(_sky, 0.6f);
    Quat view = Quat::Look(scene.look - scene.eye);
    _forward = view.Forward(), _right = view.Right(), _up = view.Up();
}

Color Painter::Sky(Vec3 direction) const {
    if (_sky.empty()) return Color::Clear;
    // More of the colors lie near the horizon.
    Color color = Gradient(_sky, std::sqrt(std::max(direction.y, 0.0f)));
    float toSun = std::max(Dot(direction, _sun), 0.0f);
    if (_scene.clouds > 0) {
        // They lie on a plane high above, so they get flatter towards the horizon.
        Vec2 at = Vec2{direction.x, direction.z} / (std::max(direction.y, 0.0f) + 0.12f);
        float thick = Noise({at.x * 0.9f, at.y * 2.2f}, 31, 5) + 0.55f * Noise({at.x * 0.35f, at.y}, 37, 2);
        float cover = SmoothStep((thick - 0.45f + _scene.clouds * 0.6f) * 3) * SmoothStep(direction.y * 14);
        Color lit = _skyMean * 0.8f + _sunColor * (0.14f + 0.5f * toSun * toSun * toSun);
        color = Lerp(color, lit, cover * 0.75f);
    }
    float glow =
        0.35f * std::pow(toSun, 12.0f) + 0.9f * std::pow(toSun, 180.0f) + (toSun > 0.9994f ? 6.0f : 0.0f);
    return (color + _sunColor * glow).WithAlpha(1);
}

Color Painter::InHaze(Color color, Vec3 direction, float distance) const {
    if (_scene.haze <= 0 || _sky.empty()) return color;
    Color air = Sky(Vec3{direction.x, 0.02f, direction.z}.Normalized());
    // The sun itself doesn't shine through things.
    air = {std::min(air.r, 1.5f), std::min(air.g, 1.5f), std::min(air.b, 1.5f), 1};
    return Lerp(air, color, std::exp(-distance / _scene.haze));
}

Color Painter::Surface(Vec3 from, Vec3 direction, const TriangleTree::Hit& hit) const {
    const uint32_t* corners = &_mesh.indices[hit.triangle * 3];
    float weights[3] = {1 - hit.u - hit.v, hit.u, hit.v}, glow = 0;
    Color color = Color::Clear;
    Vec3 normal;
    for (int i = 0; i < 3; i++) {
        color = color + _colors[corners[i]] * weights[i];
        normal += _mesh.vertices[corners[i]].normal * weights[i];
        glow += _mesh.vertices[corners[i]].uv.x * weights[i];
    }
    normal = normal.Normalized();
    if (Dot(normal, direction) > 0) normal = -normal;
    Vec3 at = from + direction * hit.distance + normal * (2e-3f + hit.distance * 1e-4f);

    Color ground{0.42f, 0.36f, 0.3f, 1};
    Color light = Lerp(ground * 0.7f, _skyMean, normal.y * 0.5f + 0.5f) * _scene.skylight;
    float facing = Dot(normal, _sun);
    if (facing > 0 && !_tree.IsBlocked(at, _sun, Far)) light = light + _sunColor * facing;
    for (const LampRecipe& lamp : _scene.lamps) {
        Vec3 way = lamp.at - at;
        float distance = way.Length(), near = distance / lamp.reach;
        float strength =
            (0.4f + 0.6f * std::max(Dot(normal, way / distance), 0.0f)) / (1 + near * near * near);
        if (strength > 0.01f) light = light + ToLinear(lamp.color) * strength;
    }
    return (color * light * (1 - Clamp01(glow)) + color * (2.2f * glow)).WithAlpha(1);
}

Color Painter::Water(Vec3 at, Vec3 direction, float distance, float ground) const {
    // Waves of several sizes, stretched along the view so that they lie flat in the distance.
    auto height = [&](Vec2 p) {
        return Noise({p.x * 0.7f, p.y * 1.6f}, 5, 3) + 0.5f * Noise({p.x * 2.4f, p.y * 5}, 9, 2);
    };
    Vec2 p{at.x, at.z};
    float step = 0.05f + distance * 0.002f, calm = _scene.waves / (1 + distance * 0.012f);
    float here = height(p);
    Vec3 normal = Vec3{(here - height({p.x + step, p.y})) / step * calm, 1,
                       (here - height({p.x, p.y + step})) / step * calm}
                      .Normalized();
    Vec3 mirrored = direction - normal * (2 * Dot(direction, normal));
    mirrored.y = std::max(mirrored.y, 0.01f);
    float steep = std::max(-Dot(direction, normal), 0.0f);
    float mirror = 0.03f + 0.97f * std::pow(1 - steep, 5.0f);

    float depth = (ground - distance) * std::max(-direction.y, 0.08f); // metres of water below
    Color body = Lerp(_deep, _shallow, std::exp(-depth * 0.5f)) *
                 (0.35f + 0.65f * std::max(_sun.y, 0.15f) * _scene.sunlight);
    Color color = Lerp(body, Trace(at + Vec3::Up * 0.01f, mirrored.Normalized()), mirror);
    if (ground < Far) { // near the shore the ground is seen, and foam lies on its edge
        TriangleTree::Hit hit{ground - distance + 1};
        if (_tree.Find(at, direction, hit))
            color = Lerp(color, Surface(at, direction, hit) * _shallow, 0.75f * std::exp(-depth * 1.6f));
        float foam = SmoothStep(1 - depth / (0.07f + 0.05f * Noise(p * 1.5f, 3)));
        color = Lerp(color, (_skyMean * _scene.skylight + _sunColor * 0.6f), foam * 0.8f);
    }
    return color.WithAlpha(1);
}

Color Painter::Trace(Vec3 from, Vec3 direction) const {
    TriangleTree::Hit hit{Far};
    if (!_tree.Find(from, direction, hit)) return Sky(direction);
    return InHaze(Surface(from, direction, hit), direction, hit.distance);
}

Color Painter::Sample(Vec2 at, bool& isWater) const {
    float height = std::tan(_scene.fov * DegToRad / 2);
    Vec3 eye = _scene.eye;
    Vec3 direction = (_forward + _right * (at.x * height) + _up * (at.y * height)).Normalized();
    float distance = _scene.water && direction.y < 0 ? -eye.y / direction.y : Far;
    TriangleTree::Hit hit{Far};
    bool isHit = _tree.Find(eye, direction, hit);
    isWater = distance < std::min(hit.distance, Far);
    if (isWater)
        return InHaze(Water(eye + direction * distance, direction, distance, hit.distance), direction,
                      distance);
    return isHit ? InHaze(Surface(eye, direction, hit), direction, hit.distance) : Sky(direction);
}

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
        if (Assets::Read(file.name, file.text))
            ReadRecipe(file.name, file.text, MeshRecipe::TypeInfo, &recipe);
        source += WriteJson(recipe);
    }
    return source;
}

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
    for (const MeshData& chunk : terrain->Chunks()) Append(mesh, chunk, {});
    for (const Terrain::Growth& growth : terrain->Growths()) {
        MeshData grown = BuildNamed(growth.model, scene.terrain);
        for (const Terrain::Pose& pose : growth.poses) Append(mesh, grown, pose);
    }
    return mesh;
}

// Calls `paint(y)` for all rows, on all cores.
template<class Paint> static void ForRows(int height, Paint paint) {
    std::atomic<int> next = 0;
    auto work = [&] {
        for (int y; (y = next++) < height;) paint(y);
    };
    std::vector<std::jthread> helpers;
    for (unsigned i = 1; i < std::thread::hardware_concurrency(); i++) helpers.emplace_back(work);
    work();
}

// Bright places shine into what is around them.
static void Bloom(std::vector<Color>& colors, int width, int height, float strength) {
    int radius = std::max(height / 40, 1);
    std::vector<Color> bright(colors.size(), Color::Clear), blurred = bright;
    for (size_t i = 0; i < colors.size(); i++) {
        auto over = [](float v) { return std::clamp(v - 0.9f, 0.0f, 4.0f); };
        bright[i] = {over(colors[i].r), over(colors[i].g), over(colors[i].b), 0};
    }
    // Three running means in both directions are nearly a bell curve.
    for (int pass = 0; pass < 6; pass++) {
        int lines = pass % 2 == 0 ? height : width, length = pass % 2 == 0 ? width : height;
        int step = pass % 2 == 0 ? 1 : width, next = pass % 2 == 0 ? width : 1;
        ForRows(lines, [&](int line) {
            const Color* from = bright.data() + ptrdiff_t(line) * next;
            Color* to = blurred.data() + ptrdiff_t(line) * next;
            Color sum = Color::Clear;
            auto at = [&](int i) { return from[ptrdiff_t(std::clamp(i, 0, length - 1)) * step]; };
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

// What is brighter than paper fades into white instead of being cut off.
static float Film(float v) {
    static constexpr float knee = 0.7f;
    v = std::max(v, 0.0f);
    return v < knee ? v : knee + (1 - knee) * (1 - std::exp(-(v - knee) / (1 - knee)));
}

static bool Differs(Color a, Color b) {
    auto difference = [](float p, float q) {
        return std::abs(std::sqrt(Clamp01(p)) - std::sqrt(Clamp01(q)));
    };
    return difference(a.r, b.r) + difference(a.g, b.g) + difference(a.b, b.b) + std::abs(a.a - b.a) >
           EdgeContrast;
}

Image PaintScene(const SceneRecipe& scene, const MeshData& mesh, int width, int height) {
    Painter painter(scene, mesh);
    struct Sample {
        Color color;
        bool isWater;
    };
    // Of a square of so many samples in a pixel.
    auto sample = [&](int x, int y, int steps) {
        Sample sum{Color::Clear, false};
        for (int s = 0; s < steps * steps; s++) {
            auto place = [&](int pixel, int step) {
                return static_cast<float>(pixel) +
                       (static_cast<float>(step) + 0.5f) / static_cast<float>(steps);
            };
            float top = static_cast<float>(height) / 2, right = static_cast<float>(width) / 2;
            Color color = painter.Sample(
                {(place(x, s % steps) - right) / top, (place(y, s / steps) - top) / top}, sum.isWater);
            // Single glaring samples would leave dots.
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
    std::vector<Color> colors(first.size());
    ForRows(height, [&](int y) {
        for (int x = 0; x < width; x++) {
            size_t i = size_t(y) * width + x;
            bool differs = false, isWater = first[i].isWater;
            for (auto [beside, exists] : {std::pair{i - 1, x > 0},
                                          {i + 1, x + 1 < width},
                                          {i - width, y > 0},
                                          {i + width, y + 1 < height}}) {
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
        auto part = [&](float v) { return FromLinear(Film(v / c.a)); };
        if (c.a > 0) image.pixels[i] = ToPixel({part(c.r), part(c.g), part(c.b), c.a});
    }
    return image;
}
