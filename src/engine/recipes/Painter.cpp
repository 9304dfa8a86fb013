/*
 * Follows rays from the eye into a mesh and adds up the light that comes back. Sample makes the
 * ray and decides whether it meets water, a model or the sky; Water sends a mirrored ray through
 * Trace, and InHaze blends what lies far away into the air. Colors are linear from the constructor
 * on, because light can only be added up that way. After the constructor nothing in the painter
 * changes, which lets PaintScene sample from several threads.
 */
#include "engine/recipes/Painter.h"
#include "engine/math/Math.h"
#include "engine/media/MeshData.h"
#include "engine/recipes/Noise.h"

// The end of the rays. Water takes a ground at this distance to mean that there is none.
static constexpr float Far = 1e5f;

static float ToLinear(float v) { return v <= 0.04045f ? v / 12.92f : std::pow((v + 0.055f) / 1.055f, 2.4f); }
static Color ToLinear(Color c) { return {ToLinear(c.r), ToLinear(c.g), ToLinear(c.b), c.a}; }

Painter::Painter(const SceneRecipe& scene, const MeshData& mesh)
    : _scene(scene), _mesh(mesh), _tree(mesh), _sun(scene.sun.Normalized()),
      _sunColor(ToLinear(scene.sunColor) * scene.sunlight), _shallow(ToLinear(scene.shallow)),
      _deep(ToLinear(scene.deep)) {
    // The colors are converted once here, so that Surface only has to blend them.
    for (const MeshData::Vertex& vertex : mesh.vertices) {
        auto part = [](uint8_t v) { return ToLinear(static_cast<float>(v) / 255); };
        _colors.push_back({part(vertex.color.r), part(vertex.color.g), part(vertex.color.b), 1});
    }
    for (Color color : scene.sky.colors) _sky.colors.push_back(ToLinear(color));
    // Models need light from above even when the background is clear, so a pale blue stands in for
    // a missing sky.
    _skyMean = _sky.colors.empty() ? Color{0.75f, 0.86f, 1, 1} : _sky.At(0.6f);
    Quat view = Quat::Look(scene.look - scene.eye);
    _forward = view.Forward(), _right = view.Right(), _up = view.Up();
}

Color Painter::Air(Vec3 direction) const {
    // More of the colors lie near the horizon.
    Color color = _sky.At(std::sqrt(std::max(direction.y, 0.0f)));
    // The high powers make a wide and a narrow glow: 10 degrees from the sun they are about 0.83
    // and 0.06, which gives 0.35 * 0.83 + 0.9 * 0.06 = 0.35.
    float toSun = std::max(Dot(direction, _sun), 0.0f);
    float glow = 0.35f * std::pow(toSun, 12.0f) + 0.9f * std::pow(toSun, 180.0f);
    return (color + _sunColor * glow).WithAlpha(1);
}

Color Painter::Sky(Vec3 direction) const {
    if (_sky.colors.empty()) return Color::Clear;
    Color color = Air(direction);
    float toSun = std::max(Dot(direction, _sun), 0.0f);
    if (_scene.clouds > 0 && direction.y > 0) {
        // The clouds lie on a plane high above, so they look flatter towards the horizon.
        Vec2 at = Vec2{direction.x, direction.z} / (direction.y + 0.12f);
        float thick = Noise({at.x * 0.9f, at.y * 2.2f}, 31, 5) + 0.55f * Noise({at.x * 0.35f, at.y}, 37, 2);
        // With clouds at 0.5 a cloud begins where thick is 0.15 and is full at about 0.48. The
        // second factor fades the clouds out just above the horizon, below a height of 1/14.
        float cover = SmoothStep((thick - 0.45f + _scene.clouds * 0.6f) * 3) * SmoothStep(direction.y * 14);
        Color lit = _skyMean * 0.8f + _sunColor * (0.14f + 0.9f * std::pow(toSun, 6.0f));
        color = Lerp(color, lit, cover * 0.75f);
    }
    // The disc of the sun reaches about 2 degrees from its middle. It is added here and not in
    // Air, since InHaze uses Air too.
    return (color + _sunColor * (toSun > 0.9994f ? 6.0f : 0.0f)).WithAlpha(1);
}

Color Painter::InHaze(Color color, Vec3 direction, float distance) const {
    if (_scene.haze <= 0 || _sky.colors.empty()) return color;
    // The air is taken from just above the horizon, so far things melt into it. The fixed height
    // also keeps the vector from being zero when the ray goes straight down.
    Color air = Air(Vec3{direction.x, 0.02f, direction.z}.Normalized());
    // The sun itself is left out, because it must not shine through objects.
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
    // A surface seen from behind is lit as if it faced the eye, so thin sheets work from both
    // sides.
    if (Dot(normal, direction) > 0) normal = -normal;
    // The point is lifted off the surface, or the ray to the sun could hit the triangle it starts
    // from. The gap grows with the distance as rounding errors do: 0.012 at 100 m.
    Vec3 at = from + direction * hit.distance + normal * (2e-3f + hit.distance * 1e-4f);

    Color ground{0.42f, 0.36f, 0.3f, 1};
    // A normal that points up gets the light of the sky, one that points down that of the ground,
    // and a wall half of both.
    Color light = Lerp(ground * 0.7f, _skyMean, normal.y * 0.5f + 0.5f) * _scene.skylight;
    float facing = Dot(normal, _sun);
    if (facing > 0 && !_tree.IsBlocked(at, _sun, Far)) light = light + _sunColor * facing;
    for (const LampRecipe& lamp : _scene.lamps) {
        Vec3 way = lamp.at - at;
        float distance = way.Length(), near = distance / lamp.reach;
        // At the reach of the lamp this halves the light, at twice the reach it leaves 1/9. The
        // 0.4 also reaches faces that are turned away, and lamps cast no shadows.
        float strength =
            (0.4f + 0.6f * std::max(Dot(normal, way / distance), 0.0f)) / (1 + near * near * near);
        if (strength > 0.01f) light = light + ToLinear(lamp.color) * strength;
    }
    // A vertex that glows fully shows 2.2 times its own color, whatever light falls on it.
    return (color * light * (1 - Clamp01(glow)) + color * (2.2f * glow)).WithAlpha(1);
}

Color Painter::Water(Vec3 at, Vec3 direction, float distance, float ground) const {
    // Waves of several sizes, stretched along the view so that they lie flat in the distance.
    auto height = [&](Vec2 p) {
        return Noise({p.x * 0.7f, p.y * 1.6f}, 5, 3) + 0.5f * Noise({p.x * 2.4f, p.y * 5}, 9, 2);
    };
    Vec2 p{at.x, at.z};
    // Far away the slope is measured over a longer step and flattened, so that waves smaller than
    // a pixel don't turn into grain. At 100 m the step is 0.25 and the waves are divided by 2.2.
    float step = 0.05f + distance * 0.002f, calm = _scene.waves / (1 + distance * 0.012f);
    float here = height(p);
    Vec3 normal = Vec3{(here - height({p.x + step, p.y})) / step * calm, 1,
                       (here - height({p.x, p.y + step})) / step * calm}
                      .Normalized();
    Vec3 mirrored = direction - normal * (2 * Dot(direction, normal));
    // A wave may tilt the mirrored ray below the surface, so it is kept pointing slightly up.
    mirrored.y = std::max(mirrored.y, 0.01f);
    float steep = std::max(-Dot(direction, normal), 0.0f);
    // Schlick's approximation: 3% is mirrored when looking straight down, and nearly everything at
    // a flat angle.
    float mirror = 0.03f + 0.97f * std::pow(1 - steep, 5.0f);

    // The way through the water becomes a height: 5 m along a ray with y = -0.4 give a depth of 2
    // m.
    float depth = (ground - distance) * std::max(-direction.y, 0.08f); // metres of water below
    Color body = Lerp(_deep, _shallow, std::exp(-depth * 0.5f)) *
                 (0.35f + 0.65f * std::max(_sun.y, 0.15f) * _scene.sunlight);
    // Trace knows no water, so a mirrored ray can't lead back here without end.
    Color color = Lerp(body, Trace(at + Vec3::Up * 0.01f, mirrored.Normalized()), mirror);
    if (ground < Far) { // near the shore one sees the ground through the water, and foam at its edge
        TriangleTree::Hit hit{ground - distance + 1};
        if (_tree.Find(at, direction, hit))
            color = Lerp(color, Surface(at, direction, hit) * _shallow, 0.75f * std::exp(-depth * 1.6f));
        // The foam is full at depth 0 and ends somewhere between 0.02 and 0.12, which makes its
        // edge uneven.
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
    // Solves eye.y + distance * direction.y = 0: from 1.7 m up, a ray with y = -0.1 meets the
    // water after 17 m. Rays that don't go down get Far and so never count as water.
    float distance = _scene.water && direction.y < 0 ? -eye.y / direction.y : Far;
    TriangleTree::Hit hit{Far};
    bool isHit = _tree.Find(eye, direction, hit);
    isWater = distance < std::min(hit.distance, Far);
    if (isWater)
        return InHaze(Water(eye + direction * distance, direction, distance, hit.distance), direction,
                      distance);
    return isHit ? InHaze(Surface(eye, direction, hit), direction, hit.distance) : Sky(direction);
}
