#include "engine/recipes/Scene.h"
#include "engine/math/Math.h"
#include "engine/media/MeshData.h"
#include "engine/recipes/Noise.h"
#include "engine/recipes/TriangleTree.h"
#include <atomic>
#include <thread>

FIELDS(LampRecipe, at, color, reach)
FIELDS(SceneRecipe, parts, eye, look, fov, sun, sunColor, sunlight, skylight, sky, haze, bloom, water,
       shallow, deep, waves, lamps)

static constexpr float Far = 1e5f;
static constexpr int FineSteps = 4;          // pixels with edges in them are sampled as squares of this size
static constexpr float EdgeContrast = 0.06f; // how different neighbours must be for that

namespace {
// Light is added up in linear colors; the fourth part is the opacity.
class Painter {
public:
    Painter(const SceneRecipe& scene, const MeshData& mesh);

    // `at` from -1 to 1 in both directions.
    Color Sample(Vec2 at) const;

private:
    Color Sky(Vec3 direction) const;
    Color Trace(Vec3 from, Vec3 direction, bool isReflected) const;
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
    return (color * light * (1 - Clamp01(glow)) + color * (1.6f * glow)).WithAlpha(1);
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
    Color color = Lerp(body, Trace(at + Vec3::Up * 0.01f, mirrored.Normalized(), true), mirror);
    if (ground < Far) { // near the shore the ground is seen, and foam lies on its edge
        TriangleTree::Hit hit{ground - distance + 1};
        if (_tree.Find(at, direction, hit))
            color = Lerp(color, Surface(at, direction, hit) * _shallow, 0.75f * std::exp(-depth * 1.6f));
        float foam = SmoothStep(1 - depth / (0.12f + 0.1f * Noise(p * 1.5f, 3)));
        color = Lerp(color, (_skyMean * _scene.skylight + _sunColor * 0.6f), foam * 0.8f);
    }
    return color.WithAlpha(1);
}

Color Painter::Trace(Vec3 from, Vec3 direction, bool isReflected) const {
    TriangleTree::Hit hit{Far};
    bool isHit = _tree.Find(from, direction, hit);
    if (_scene.water && !isReflected && direction.y < 0 && from.y > 0) {
        float distance = -from.y / direction.y;
        if (distance < hit.distance && distance < Far)
            return InHaze(Water(from + direction * distance, direction, distance, hit.distance), direction,
                          distance);
    }
    if (!isHit) return Sky(direction);
    return InHaze(Surface(from, direction, hit), direction, hit.distance);
}

Color Painter::Sample(Vec2 at) const {
    float height = std::tan(_scene.fov * DegToRad / 2);
    return Trace(_scene.eye, (_forward + _right * (at.x * height) + _up * (at.y * height)).Normalized(),
                 false);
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

Image PaintScene(const SceneRecipe& scene, const MeshData& mesh, int width, int height) {
    Painter painter(scene, mesh);
    std::vector<Color> rough(size_t(width) * height);
    auto sample = [&](float x, float y) {
        return painter.Sample({(x * 2 - static_cast<float>(width)) / static_cast<float>(height),
                               y * 2 / static_cast<float>(height) - 1});
    };
    ForRows(height, [&](int y) {
        for (int x = 0; x < width; x++)
            rough[size_t(y) * width + x] = sample(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f);
    });

    auto differs = [&](size_t a, size_t b) {
        auto seen = [](float v) { return std::sqrt(Clamp01(v)); };
        const Color &p = rough[a], &q = rough[b];
        return std::abs(seen(p.r) - seen(q.r)) + std::abs(seen(p.g) - seen(q.g)) +
                   std::abs(seen(p.b) - seen(q.b)) + std::abs(p.a - q.a) >
               EdgeContrast;
    };
    std::vector<Color> colors = rough;
    ForRows(height, [&](int y) {
        for (int x = 0; x < width; x++) {
            size_t i = size_t(y) * width + x;
            if (!(x > 0 && differs(i, i - 1)) && !(x + 1 < width && differs(i, i + 1)) &&
                !(y > 0 && differs(i, i - width)) && !(y + 1 < height && differs(i, i + width)))
                continue;
            Color sum = Color::Clear;
            for (int s = 0; s < FineSteps * FineSteps; s++) {
                auto place = [](int at) { return (static_cast<float>(at) + 0.5f) / FineSteps; };
                Color color = sample(static_cast<float>(x) + place(s % FineSteps),
                                     static_cast<float>(y) + place(s / FineSteps));
                // Single glaring samples would leave dots.
                sum = sum + Color{std::min(color.r, 3.0f), std::min(color.g, 3.0f), std::min(color.b, 3.0f),
                                  color.a};
            }
            colors[i] = sum * (1.0f / (FineSteps * FineSteps));
        }
    });
    if (scene.bloom > 0) Bloom(colors, width, height, scene.bloom);

    Image image(width, height);
    for (size_t i = 0; i < colors.size(); i++) {
        Color c = colors[i];
        if (c.a <= 0) continue;
        image.pixels[i] = ToPixel(
            {FromLinear(Film(c.r / c.a)), FromLinear(Film(c.g / c.a)), FromLinear(Film(c.b / c.a)), c.a});
    }
    return image;
}
