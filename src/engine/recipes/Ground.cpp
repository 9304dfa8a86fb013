#include "engine/recipes/Ground.h"
#include "engine/math/Math.h"
#include "engine/recipes/Noise.h"
#include "engine/recipes/Spline.h"

FIELDS(LandRecipe, at, width, height, level, form, rough, color, clear)
FIELDS(PathRecipe, at, width, even)
FIELDS(PlantRecipe, models, at, width, spacing, clumps, height, slope, scale, clear, lean, sink, solid)
FIELDS(PlaceRecipe, model, at, turn, rise, scale, width, water, solid)
FIELDS(TerrainRecipe, size, cell, seed, coast, ragged, shore, rough, land, paths, plants, places, beach,
       cliff, seabed, deep, wetSand, sand, grass, meadow, rock, path)

// `place` tells where on the line the nearest point lies: 2.5 is half way between the third and the fourth point.
static float DistanceTo(const std::vector<Vec2>& line, Vec2 at, float* place = nullptr) {
    float best = std::numeric_limits<float>::max();
    for (size_t i = 0; i < line.size(); i++) {
        Vec2 a = line[i], way = line[std::min(i + 1, line.size() - 1)] - a;
        float along = Clamp01(Dot(at - a, way) / std::max(way.SqrLength(), 1e-6f));
        float distance = (at - (a + way * along)).SqrLength();
        if (distance >= best) continue;
        best = distance;
        if (place) *place = static_cast<float>(i) + along;
    }
    return std::sqrt(best);
}

Ground::Ground(const TerrainRecipe& recipe) : _recipe(recipe), _coast(Smoothed(recipe.coast, 6, true)) {
    if (!_coast.empty()) _coast.push_back(_coast[0]);
    for (const PathRecipe& path : recipe.paths) {
        Way way{Smoothed(path.at, 5), {}};
        for (Vec2 point : way.points) way.heights.push_back(Height(point));
        if (path.even) Even(way);
        _paths.push_back(std::move(way));
    }
    LayColors();
}

void Ground::Even(Way& way) {
    std::vector<float> lengths{0};
    for (size_t i = 1; i < way.points.size(); i++)
        lengths.push_back(lengths.back() + Distance(way.points[i - 1], way.points[i]));
    float start = way.heights.front(), end = way.heights.back();
    for (size_t i = 0; i < lengths.size(); i++)
        way.heights[i] = Lerp(start, end, lengths[i] / lengths.back());
}

float Ground::FromCoast(Vec2 at) const {
    if (_coast.empty()) return -1000;
    bool isInside = false;
    for (size_t i = 1; i < _coast.size(); i++) {
        Vec2 a = _coast[i - 1], b = _coast[i];
        if ((a.y > at.y) != (b.y > at.y) && at.x < a.x + (b.x - a.x) * (at.y - a.y) / (b.y - a.y))
            isInside = !isInside;
    }
    float distance = DistanceTo(_coast, at);
    float ragged = Noise(at / 32, static_cast<uint32_t>(_recipe.seed), 3) * _recipe.ragged;
    return (isInside ? distance : -distance) + ragged;
}

float Ground::Weight(const LandRecipe& land, Vec2 at) const {
    float distance = DistanceTo(land.at, at) / (land.width / 2);
    if (land.rough > 0 && distance < 1 + land.rough)
        distance += Noise(at * (5 / land.width), static_cast<uint32_t>(_recipe.seed) + 40, 3) * land.rough;
    if (distance >= 1) return 0;
    if (!land.form.keys.empty()) return land.form(std::max(distance, 0.0f));
    return SmoothStep((1 - distance) *
                      (land.level ? 2.5f : 1.0f)); // levelled ground is flat up to near its edge
}

float Ground::Height(Vec2 at) const {
    float fromCoast = FromCoast(at), height = _recipe.shore(fromCoast);
    height +=
        Noise(at / 18, static_cast<uint32_t>(_recipe.seed) + 7, 3) * _recipe.rough * Clamp01(fromCoast / 15);
    for (const LandRecipe& land : _recipe.land)
        if (float weight = Weight(land, at); weight != 0) {
            if (!land.level)
                height += land.height * weight;
            else if (land.height > 0 || height > land.height)
                height = Lerp(height, land.height, weight);
        }
    for (size_t i = 0; i < _paths.size(); i++) {
        const Way& way = _paths[i];
        float width = _recipe.paths[i].width, place = 0, distance = DistanceTo(way.points, at, &place);
        if (distance >= width * 1.5f) continue;
        auto before = static_cast<size_t>(place), after = std::min(before + 1, way.heights.size() - 1);
        float middle = Lerp(way.heights[before], way.heights[after], place - static_cast<float>(before));
        height = Lerp(middle, height, SmoothStep((distance - width * 0.5f) / width));
    }
    return height;
}

float Ground::ToClearing(Vec2 at, bool isSolid) const {
    float nearest = 1000;
    for (size_t i = 0; i < _paths.size(); i++)
        nearest = std::min(nearest, DistanceTo(_paths[i].points, at) - _recipe.paths[i].width / 2);
    for (const LandRecipe& land : _recipe.land)
        if (land.clear && isSolid) nearest = std::min(nearest, DistanceTo(land.at, at) - land.width / 2);
    for (const PlaceRecipe& place : _recipe.places)
        if (place.solid) nearest = std::min(nearest, Distance(place.at, at) - place.width / 2 * place.scale);
    return nearest;
}

bool Ground::IsHome(const PlantRecipe& plant, Vec2 at, float chance) {
    return plant.at.empty() || DistanceTo(plant.at, at) < plant.width / 2 * (0.5f + 0.5f * chance);
}

float Ground::Patches(Vec3 at) const {
    return Noise(Vec2{at.x, at.z} / 14, static_cast<uint32_t>(_recipe.seed) + 20, 2);
}

float Ground::Speckles(Vec3 at) const {
    return Noise(Vec2{at.x, at.z} / 2.5f, static_cast<uint32_t>(_recipe.seed) + 21);
}

void Ground::LayColors() {
    const TerrainRecipe& r = _recipe;
    auto plain = [this](Color color, float speckled) {
        return [=, this](Vec3 at) { return color * (1 + speckled * Speckles(at)); };
    };
    float steep = std::cos(r.cliff * DegToRad);
    _layers.push_back(
        {[=](Vec3, Vec3 normal) { return steep - normal.y; }, [&, this](Vec3 at) { // stone shows layers
             float layer = Noise(Vec2{at.y * 0.45f + Patches(at), 0}, static_cast<uint32_t>(r.seed) + 22);
             return r.rock * (1 + 0.12f * layer + 0.04f * Speckles(at));
         }});
    for (size_t i = 0; i < _paths.size(); i++)
        _layers.push_back(
            {[&, i](Vec3 at, Vec3) {
                 float inside = r.paths[i].width / 2 - DistanceTo(_paths[i].points, {at.x, at.z});
                 return std::min(inside - Speckles(at) * 0.4f, at.y);
             },
             plain(r.path, 0.03f)});
    for (auto land = r.land.rbegin(); land != r.land.rend(); ++land)
        if (land->color.a > 0)
            _layers.push_back({[&, land](Vec3 at, Vec3) {
                                   return Weight(*land, {at.x, at.z}) + Speckles(at) * 0.08f - 0.45f;
                               },
                               [&, land](Vec3 at) {
                                   return at.y < 0 ? Lerp(land->color, r.deep, -at.y / 14)
                                                   : land->color * (1 + 0.05f * Speckles(at));
                               }});
    auto overBeach = [&](Vec3 at) { return at.y - r.beach - Patches(at) * 0.9f - Speckles(at) * 0.3f; };
    auto dryness = [&](Vec3 at) { return Patches(at) * 0.9f + Speckles(at) * 0.25f; };
    auto green = [=, &r](Vec3 at) { return Lerp(r.grass, r.meadow, 0.5f + dryness(at)); };
    _layers.push_back({[=](Vec3 at, Vec3) { return std::min(overBeach(at) - 0.3f, dryness(at) - 0.12f); },
                       [=, &r](Vec3 at) { return Lerp(green(at), r.meadow, 0.6f); }});
    _layers.push_back({[=](Vec3 at, Vec3) { return overBeach(at); }, green});
    _layers.push_back(
        {[&](Vec3 at, Vec3) { return at.y - 0.3f - Speckles(at) * 0.1f; }, plain(r.sand, 0.03f)});
    _layers.push_back({[](Vec3 at, Vec3) { return at.y + 0.15f; }, plain(r.wetSand, 0)});
    _layers.push_back(
        {[](Vec3, Vec3) { return 1.0f; }, [&](Vec3 at) { return Lerp(r.seabed, r.deep, -at.y / 12); }});
}
