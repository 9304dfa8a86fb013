/*
 * Builds a landscape of jittered triangles from a recipe and answers questions about its surface.
 * The constructor lays out the points, then BuildChunks turns them into meshes cut along the
 * borders of the ground's layers, and Grow collects the poses of placed models and plants. This
 * order matters, because both later steps read the points and the floor height. CornersAt alone
 * knows how points form triangles, so drawing, normals and the exact height queries agree. Outside
 * the grid the ground counts as flat at the floor height.
 */
#include "engine/recipes/Terrain.h"
#include "engine/core/Log.h"
#include "engine/math/Math.h"
#include "engine/recipes/Ground.h"
#include "engine/recipes/Mesh.h"
#include "engine/recipes/Noise.h"

static constexpr float RowHeight = 0.8660254f; // height of a triangle whose sides are all 1 long
static constexpr float Jitter = 0.17f; // how far points are from their places in the grid, as part of a cell
static constexpr float ChunkSize = 64; // metres
static constexpr float FaceTint = 0.07f; // how different the colours of neighbouring triangles are

const AssetKind Terrain::Kind{".terrain.json", [](const AssetFile& file) -> std::unique_ptr<Asset> {
                                  TerrainRecipe recipe;
                                  if (!ReadRecordAsset(TerrainRecipe::TypeInfo, &recipe, file))
                                      return nullptr;
                                  // Limits the grid to 1000 cells along each side, which is
                                  // already more than a million points.
                                  if (recipe.cell < 0.5f || recipe.size < recipe.cell ||
                                      recipe.size / recipe.cell > 1000) {
                                      LogError("{}: cell: too small for that size", file.name);
                                      return nullptr;
                                  }
                                  // Which models are needed is known only after construction, so
                                  // their meshes are loaded here.
                                  auto terrain = std::make_unique<Terrain>(recipe);
                                  for (Growth& growth : terrain->_growths)
                                      growth.mesh = Assets::Load<Mesh>(growth.model);
                                  return terrain;
                              }};

Terrain::Terrain(const TerrainRecipe& recipe) : _cell(recipe.cell) {
    Ground ground(recipe);
    // The spare columns and rows let the grid reach past the recipe's size in spite of shifted and
    // jittered points. Size 100 with cell 2 gives 52 columns.
    _columns = ToInt(recipe.size / _cell) + 2;
    _rows = ToInt(recipe.size / (_cell * RowHeight)) + 2;
    auto seed = static_cast<uint32_t>(recipe.seed);
    for (int row = 0; row < _rows; row++)
        for (int column = 0; column < _columns; column++) {
            // Counted in cells from the middle of the terrain. Odd rows lie half a cell to the
            // right, which makes the triangles nearly equilateral.
            float x =
                static_cast<float>(column) + (row % 2 == 0 ? 0 : 0.5f) - static_cast<float>(_columns) / 2;
            float z = static_cast<float>(row) - static_cast<float>(_rows) / 2;
            // The third argument keeps the shifts along x and z independent. Noise from 0 to 1
            // moves a point by at most 0.17 cells either way.
            x += (CellNoise(column, row, 0, seed) - 0.5f) * 2 * Jitter;
            z += (CellNoise(column, row, 1, seed) - 0.5f) * 2 * Jitter;
            Vec2 at{x * _cell, z * _cell * RowHeight};
            // The height is taken at the jittered place. Points are stored row by row, and
            // CornersAt and RoughHeight compute their indices from that.
            _points.push_back({at.x, ground.Height(at), at.y});
        }
    // Far outside the terrain, at ten times its size, only the surrounding level is left.
    _floor = ground.Height({recipe.size * 10, 0});
    BuildChunks(recipe, ground);
    Grow(recipe, ground);
}

// Stands here because deleting the meshes in _chunks needs the complete Mesh type.
Terrain::~Terrain() = default;

// Between a row and the next lie two triangles for each column: one that stands on the lower row, and one that
// hangs from the upper one.
std::array<size_t, 3> Terrain::CornersAt(int row, int column, bool upper) const {
    // The row and column must leave room for a next one, so they end at _rows - 2 and _columns -
    // 2.
    auto point = [&](int r, int c) { return size_t(r) * _columns + c; };
    int shift = row % 2 == 0 ? 0 : 1; // odd rows are moved to the right
    // In row 0, column 0 the upper triangle is (0, 1), (1, 0), (1, 1) as row and column; in row 1
    // it is (1, 0), (2, 0), (2, 1). Both kinds list their corners in the same direction, which
    // makes normals point up and which the side test in Find relies on.
    if (upper) return {point(row, column + 1 - shift), point(row + 1, column), point(row + 1, column + 1)};
    return {point(row, column), point(row + 1, column + shift), point(row, column + 1)};
}

// Finds the triangle above or below a place, seen from straight above. The result may be used only
// after true, since the search overwrites it with each triangle it tries.
bool Terrain::Find(float x, float z, Triangle& triangle) const {
    int row = ToInt(std::floor(z / (_cell * RowHeight) + static_cast<float>(_rows) / 2));
    int column = ToInt(std::floor(x / _cell + static_cast<float>(_columns) / 2));
    // Jitter and the shift of odd rows can move the right triangle into a neighbouring cell, so up
    // to 3 x 3 cells are searched. Far outside the grid the limits leave nothing to loop over.
    for (int r = std::max(row - 1, 0); r <= std::min(row + 1, _rows - 2); r++)
        for (int c = std::max(column - 1, 0); c <= std::min(column + 1, _columns - 2); c++)
            for (bool upper : {false, true}) {
                std::array<size_t, 3> corners = CornersAt(r, c, upper);
                triangle = {_points[corners[0]], _points[corners[1]], _points[corners[2]]};
                auto side = [&](Vec3 p, Vec3 q) { return (q.x - p.x) * (z - p.z) - (q.z - p.z) * (x - p.x); };
                // The place is inside when it lies on the same side of all three edges. Places on
                // an edge count too, so no gaps open between triangles.
                if (side(triangle.a, triangle.b) <= 0 && side(triangle.b, triangle.c) <= 0 &&
                    side(triangle.c, triangle.a) <= 0)
                    return true;
            }
    return false;
}

float Terrain::Height(float x, float z) const {
    Triangle t;
    if (!Find(x, z, t)) return _floor;
    Vec3 normal = Cross(t.b - t.a, t.c - t.a);
    // Solves the triangle's plane for y. The length of the normal cancels out: with (-1, 2, 0) the
    // ground rises half a metre for each metre along x.
    return t.a.y - (normal.x * (x - t.a.x) + normal.z * (z - t.a.z)) / normal.y;
}

// Blends the four surrounding points as if they had no jitter. That needs no search, but the
// result can differ from Height, which follows the drawn triangles.
float Terrain::RoughHeight(float x, float z) const {
    float row = z / (_cell * RowHeight) + static_cast<float>(_rows) / 2,
          middle = static_cast<float>(_columns) / 2;
    int lower = ToInt(std::floor(row));
    if (lower < 0 || lower + 1 >= _rows) return _floor;
    float heights[2];
    for (int i : {0, 1}) {
        // Takes back the half cell by which the constructor moved odd rows, so each of the two
        // rows has its own column.
        float column = x / _cell + middle - ((lower + i) % 2 == 0 ? 0 : 0.5f);
        int left = ToInt(std::floor(column));
        if (left < 0 || left + 1 >= _columns) return _floor;
        const Vec3* point = &_points[size_t(lower + i) * _columns + left];
        heights[i] = LerpUnclamped(point[0].y, point[1].y, column - static_cast<float>(left));
    }
    return LerpUnclamped(heights[0], heights[1], row - static_cast<float>(lower));
}

Vec3 Terrain::Normal(float x, float z) const {
    Triangle t;
    return Find(x, z, t) ? Cross(t.b - t.a, t.c - t.a).Normalized() : Vec3::Up;
}

// The normal of the ground at each point.
std::vector<Vec3> Terrain::PointNormals() const {
    std::vector<Vec3> normals(_points.size());
    for (int row = 0; row + 1 < _rows; row++)
        for (int column = 0; column + 1 < _columns; column++)
            for (bool upper : {false, true}) {
                auto [a, b, c] = CornersAt(row, column, upper);
                // Left at its full length, which grows with the area, so larger triangles count
                // for more in the sum.
                Vec3 normal = Cross(_points[b] - _points[a], _points[c] - _points[a]);
                for (size_t corner : {a, b, c}) normals[corner] += normal;
            }
    for (Vec3& normal : normals) normal = normal.Normalized();
    return normals;
}

// Part of a triangle. Each of its corners is given by weights of the triangle's three corners.
using Patch = std::vector<Vec3>;

// Cuts off and returns the part of a patch where `cover` is above 0. `cover` has the values at the triangle's corners.
static Patch CutOut(Patch& patch, Vec3 cover) {
    // Walks round the patch and keeps the order of its corners. A convex patch gives two convex
    // parts, as the cut is a straight line.
    Patch inside, outside;
    for (size_t i = 0; i < patch.size(); i++) {
        Vec3 from = patch[i], to = patch[(i + 1) % patch.size()];
        float here = Dot(from, cover), there = Dot(to, cover);
        (here > 0 ? inside : outside).push_back(from);
        // Past this line exactly one end is above 0, so here - there cannot be 0 below.
        if ((here > 0) == (there > 0)) continue;
        // The place where cover reaches 0: values 1 and -3 put it a quarter of the way along. Both
        // parts get this corner, so they meet without a gap.
        Vec3 edge = Lerp(from, to, here / (here - there));
        inside.push_back(edge);
        outside.push_back(edge);
    }
    patch = std::move(outside);
    return inside;
}

void Terrain::BuildChunks(const TerrainRecipe& recipe, const Ground& ground) {
    const std::vector<Ground::Layer>& layers = ground.Layers();
    std::vector<float> covers; // of all layers at the first point, then at the next one
    covers.reserve(_points.size() * layers.size());
    std::vector<Vec3> normals = PointNormals();
    // Computed once for each point, so triangles that share an edge cut it at the same place and
    // layer borders run on across it.
    for (size_t i = 0; i < _points.size(); i++)
        for (const Ground::Layer& layer : layers) covers.push_back(layer.cover(_points[i], normals[i]));

    // Size 200 gives 4 chunks along each side.
    int across = ToInt(recipe.size / ChunkSize) + 1;
    std::vector<MeshData> chunks(size_t(across) * across);
    // The grid reaches past the recipe's size, so triangles at the rim are put into the outermost
    // chunks.
    auto place = [&](float v) { return std::clamp(ToInt((v + recipe.size / 2) / ChunkSize), 0, across - 1); };
    for (int row = 0; row + 1 < _rows; row++)
        for (int column = 0; column + 1 < _columns; column++)
            for (bool upper : {false, true}) {
                std::array<size_t, 3> corners = CornersAt(row, column, upper);
                Vec3 a = _points[corners[0]], b = _points[corners[1]], c = _points[corners[2]];
                // Nobody sees the flat bottom of the open sea from above, so it has no triangles.
                if (std::max({a.y, b.y, c.y}) < _floor + 0.01f) continue;
                Vec3 middle = (a + b + c) / 3, normal = Cross(b - a, c - a).Normalized();
                // A triangle goes whole into the chunk that holds its middle, so chunks may
                // overlap their borders a little.
                MeshData& chunk = chunks[size_t(place(middle.z)) * across + place(middle.x)];
                // Each triangle has a slightly different colour.
                float tint = 1 + (CellNoise(row, column, upper ? 2 : 3, 0) - 0.5f) * FaceTint;
                // Starts with the whole triangle. Each layer takes its share and leaves the rest
                // to the next, so earlier layers win, and what no layer covers is not drawn.
                Patch rest{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
                for (size_t i = 0; i < layers.size() && !rest.empty(); i++) {
                    auto cover = [&](size_t corner) { return covers[corner * layers.size() + i]; };
                    Patch seen = CutOut(rest, {cover(corners[0]), cover(corners[1]), cover(corners[2])});
                    auto first = static_cast<uint32_t>(chunk.vertices.size());
                    for (Vec3 share : seen) {
                        Vec3 at = a * share.x + b * share.y + c * share.z;
                        // The alpha is set after tinting, so the ground stays opaque.
                        Color color = (layers[i].color(at) * tint).WithAlpha(1);
                        chunk.vertices.push_back({at, normal, {}, ToPixel(color)});
                    }
                    // A fan around the first corner, which works because the patch is convex: 5
                    // corners give (0, 1, 2), (0, 2, 3) and (0, 3, 4).
                    for (uint32_t k = 2; k < seen.size(); k++)
                        chunk.indices.insert(chunk.indices.end(), {first, first + k - 1, first + k});
                }
            }
    for (MeshData& chunk : chunks)
        if (!chunk.indices.empty()) _chunks.push_back(std::make_unique<Mesh>(std::move(chunk)));
}

void Terrain::Grow(const TerrainRecipe& recipe, const Ground& ground) {
    // Finds or adds the poses for a model. Solid and other uses of the same model are kept apart.
    // Use the reference at once, since adding another growth may move the list's elements.
    auto growth = [&](const std::string& model, bool isSolid) -> std::vector<Pose>& {
        for (Growth& known : _growths)
            if (known.model == model && known.isSolid == isSolid) return known.poses;
        _growths.push_back({model, isSolid});
        return _growths.back().poses;
    };
    for (const PlaceRecipe& place : recipe.places) {
        // Things on water stand at height 0, whatever the ground below. The y of a place in the
        // recipe is z in the world.
        float height = place.water ? 0 : Height(place.at.x, place.at.y);
        growth(place.model, place.solid)
            .push_back(
                {{place.at.x, height + place.rise, place.at.y}, Quat::Euler(0, place.turn, 0), place.scale});
    }
    auto seed = static_cast<uint32_t>(recipe.seed) + 100;
    for (const PlantRecipe& plant : recipe.plants) {
        // Each kind of plant gets its own seed, so kinds do not repeat each other's pattern.
        // Inserting one into the recipe changes the pattern of all that follow.
        seed++;
        // The lower limit avoids a division by zero. Size 200 with spacing 4 gives a reach of 25,
        // so 50 x 50 candidates.
        int reach = ToInt(recipe.size / 2 / std::max(plant.spacing, 0.5f));
        for (int z = -reach; z < reach; z++)
            for (int x = -reach; x < reach; x++) {
                // Each choice within a cell has its own number. A new choice needs an unused one,
                // or it would go hand in hand with an old one.
                auto random = [&](int use) { return CellNoise(x, z, use, seed); };
                Vec2 at{(static_cast<float>(x) + random(0)) * plant.spacing,
                        (static_cast<float>(z) + random(1)) * plant.spacing};
                // Tested first, which spares rejected candidates the two searches through the
                // triangles.
                if (!Ground::IsHome(plant, at, random(5))) continue;
                Vec3 normal = Normal(at.x, at.y);
                // The slope is in degrees, 0 for flat ground. Rounding can lift normal.y just
                // above 1, where acos has no result.
                float height = Height(at.x, at.y), slope = std::acos(std::min(normal.y, 1.0f)) * RadToDeg;
                if (height < plant.height.x || height > plant.height.y || slope < plant.slope.x ||
                    slope > plant.slope.y)
                    continue;
                // Neighbouring candidates read nearly the same noise, so they pass or fail
                // together and form clumps.
                if (Noise(at / 30, seed, 2) * 0.8f + 0.5f < plant.clumps ||
                    ground.ToClearing(at, plant.solid) < plant.clear)
                    continue;
                if (plant.models.empty()) continue;
                // Noise of exactly 1 would give an index one past the end, so it is limited below.
                // That limit needs at least one model.
                auto model = static_cast<size_t>(random(2) * static_cast<float>(plant.models.size()));
                Quat turn = Quat::Euler(0, random(3) * 360, 0);
                // The turn about the upright axis comes first, then the plant is tipped to stand
                // square on the slope.
                if (plant.lean) turn = Quat::FromTo(Vec3::Up, normal) * turn;
                growth(plant.models[std::min(model, plant.models.size() - 1)], plant.solid)
                    .push_back({{at.x, height - plant.sink, at.y},
                                turn,
                                LerpUnclamped(plant.scale.x, plant.scale.y, random(4))});
            }
    }
}
