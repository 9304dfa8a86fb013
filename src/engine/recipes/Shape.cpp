/*
 * Makes the triangles of a single part from its recipe. MakeShape picks one of the makers, which
 * builds the part around the origin or along its own path, and then Deform tapers, bends and
 * roughens the points. Cylinders, lathes, lofts, tubes and capsules all become rings of points
 * that Skin joins. The makers may create the same point several times and triangles without an
 * area, because Weld tidies them up before the directions of the triangles are set.
 */
#include "engine/recipes/Shape.h"
#include "engine/math/Bounds.h"
#include "engine/math/Math.h"
#include "engine/math/Random.h"
#include "engine/recipes/MeshRecipe.h"
#include "engine/recipes/Noise.h"
#include "engine/recipes/Polygon.h"
#include "engine/recipes/Spline.h"
#include <map>
#include <tuple>

// Joins points that lie at the same place, and removes triangles without an area.
static void Weld(Shape& shape) {
    std::map<std::tuple<int, int, int>, uint32_t> places;
    std::vector<Vec3> points;
    std::vector<uint32_t> moved;
    for (Vec3 p : shape.points) {
        // Places are compared on a grid of 1/20000, so 0.10001 and 0.10002 both get the key 2000
        // and become one point. The first of them keeps its exact place. Coordinates must stay
        // below about 107000, or the key doesn't fit into an int.
        auto key = [](float v) { return ToInt(std::round(v * 20000)); };
        auto [place, isNew] = places.try_emplace({key(p.x), key(p.y), key(p.z)}, points.size());
        if (isNew) points.push_back(p);
        moved.push_back(place->second);
    }
    shape.points = std::move(points);
    for (Shape::Triangle& t : shape.triangles) t = {moved[t.a], moved[t.b], moved[t.c]};
    // Triangles whose corners have become one point go here, as do slivers. Their points stay in
    // the list.
    std::erase_if(shape.triangles, [&](const Shape::Triangle& t) {
        return t.a == t.b || t.b == t.c || t.c == t.a || shape.Normal(t).SqrLength() < 1e-16f;
    });
}

// For a closed skin the sum has the sign of its volume, and is negative when the triangles face
// inwards. That only works when neighbouring triangles already agree in direction, since either
// all are turned or none.
static void TurnOutwards(Shape& shape) {
    double volume = 0;
    for (const Shape::Triangle& t : shape.triangles) volume += Dot(shape.points[t.a], shape.Normal(t));
    if (volume < 0)
        for (Shape::Triangle& t : shape.triangles) std::swap(t.b, t.c);
}

// The cross-section of a round shape.
static std::vector<Vec2> CrossSection(const PartRecipe& recipe) {
    // A given profile is used as it is, without being scaled to a width of 1.
    if (!recipe.profile.empty()) return recipe.profile;
    std::vector<Vec2> section;
    Vec2 size;
    int sides = std::clamp(recipe.sides, 3, 64);
    for (int i = 0; i < sides; i++) {
        // The half step puts flat sides and not corners on the axes: 4 sides have their corners at
        // 45, 135, 225 and 315 degrees.
        float angle = (static_cast<float>(i) + 0.5f) / static_cast<float>(sides) * 2 * Pi;
        float s = std::sin(angle), c = std::cos(angle);
        // Moves the point towards a square, whose points have 1 as their larger coordinate.
        float grow = LerpUnclamped(1, 1 / std::max(std::abs(s), std::abs(c)), recipe.square);
        // With `square` at 1, the point at 45 degrees grows by 1.41 from (0.71, 0.71) to (1, 1);
        // at 0 it stays on the circle.
        section.push_back({s * grow, c * grow});
        size = {std::max(size.x, std::abs(section.back().x)), std::max(size.y, std::abs(section.back().y))};
    }
    // The largest coordinate becomes 0.5 on both axes, so that the width of a ring is its whole
    // width and not its radius.
    for (Vec2& p : section) p = {p.x / size.x / 2, p.y / size.y / 2};
    return section;
}

// A skin over cross-sections that all have `count` points, with both ends closed.
static Shape Skin(const std::vector<Vec3>& points, const std::vector<Vec2>& section) {
    Shape shape{points, {}};
    // The points must come ring after ring: 3 rings of 8 are 24 points, and the last ring starts
    // at 16.
    auto count = static_cast<uint32_t>(section.size()), last = static_cast<uint32_t>(points.size()) - count;
    for (uint32_t ring = 0; ring < last; ring += count)
        for (uint32_t i = 0; i < count; i++) {
            uint32_t next = (i + 1) % count;
            uint32_t a = ring + i, b = ring + next, c = a + count, d = b + count;
            // Each four-sided piece is split along its shorter diagonal, which follows the form
            // better where rings differ in size or direction.
            if (Distance(points[a], points[d]) < Distance(points[b], points[c])) {
                shape.triangles.push_back({a, c, d});
                shape.triangles.push_back({a, d, b});
            } else {
                shape.triangles.push_back({a, c, b});
                shape.triangles.push_back({b, c, d});
            }
        }
    // The ends use the section's own triangles, turned round at the last ring. The sides run along
    // the rings against the direction of the section, so neighbours agree and TurnOutwards can
    // turn the whole skin at once.
    for (auto [a, b, c] : Triangulate(section)) {
        shape.triangles.push_back({a, b, c});
        shape.triangles.push_back({last + a, last + c, last + b});
    }
    Weld(shape);
    TurnOutwards(shape);
    return shape;
}

static Shape MakeRings(const PartRecipe& recipe, const std::vector<Ring>& given, bool upright) {
    std::vector<Vec2> section = CrossSection(recipe);
    std::vector<Vec3> points;
    for (const Ring& ring : Smoothed(given, std::max(recipe.detail, 1)))
        for (Vec2 p : section) {
            // Sizes below 0 count as 0, as the ring would be mirrored otherwise. A ring of size 0
            // becomes one point when Skin welds it, which makes a tip.
            float x = p.x * std::max(ring.width, 0.0f),
                  across = p.y * std::max(ring.depth, 0.0f) + ring.shift;
            points.push_back(upright ? Vec3{x, ring.position, across} : Vec3{x, across, ring.position});
        }
    return Skin(points, section);
}

static Shape MakeCylinder(const PartRecipe& recipe, Vec3 size) {
    return MakeRings(recipe, {{-size.y / 2, size.x, size.z}, {size.y / 2, size.x, size.z}}, true);
}

static Shape MakeTube(const PartRecipe& recipe) {
    std::vector<PathPoint> path = recipe.tube;
    // Missing widths are filled in before the path is smoothed, so that the points in between get
    // the right width too.
    for (PathPoint& point : path)
        if (point.width <= 0) point.width = recipe.width;
    path = Smoothed(path, recipe.detail > 0 ? recipe.detail : 3);
    if (path.size() < 2) return {};

    std::vector<Vec2> section = CrossSection(recipe);
    std::vector<Vec3> points;
    // Carried from ring to ring, so the rings have to be made in order from the first end to the
    // last.
    Vec3 up;
    auto ring = [&](Vec3 center, Vec3 along, float width) {
        // Each ring is turned as little as possible relative to the one before, so that the tube isn't twisted.
        up = ProjectOnPlane(up, along).Normalized();
        Vec3 right = Cross(up, along);
        for (Vec2 p : section) points.push_back(center + (right * p.x + up * p.y) * width);
    };
    auto cap = [&](const PathPoint& end, Vec3 outwards, Vec3 along, bool first) {
        static constexpr int steps = 3;
        for (int i = 1; i <= steps; i++) {
            // The first cap goes from its tip to the tube, at 90, 60 and 30 degrees, and the last
            // one from the tube to its tip. A tube 2 wide has at 30 degrees a ring 1.73 wide, 0.5
            // beyond the end. The path adds the ring at 0 degrees itself.
            float angle = Pi / 2 * static_cast<float>(first ? steps + 1 - i : i) / steps;
            ring(end.position + outwards * (std::sin(angle) * end.width / 2), along,
                 end.width * std::cos(angle));
        }
    };
    Vec3 first = (path[1].position - path[0].position).Normalized();
    Vec3 last = (path.back().position - path[path.size() - 2].position).Normalized();
    // The starting direction must not lie along the tube, or nothing would be left of it on the
    // plane of the first ring.
    up = std::abs(first.y) > 0.9f ? Vec3::Forward : Vec3::Up;
    if (recipe.round) cap(path[0], -first, first, true);
    for (size_t i = 0; i < path.size(); i++) {
        // A ring faces along the line from the point before to the one after, so it stands between
        // both directions at a bend. At the ends the missing neighbour is the point itself.
        Vec3 before = path[i == 0 ? 0 : i - 1].position,
             after = path[std::min(i + 1, path.size() - 1)].position;
        ring(path[i].position, (after - before).Normalized(), path[i].width);
    }
    if (recipe.round) cap(path.back(), last, last, false);
    return Skin(points, section);
}

static Shape MakeCapsule(PartRecipe recipe) {
    Vec3 size = recipe.capsule;
    // The height includes the round ends: a capsule 0.4 wide and 1.8 high has its path from -0.7
    // to 0.7, and the caps add 0.2 on each side. The minimum keeps the two points apart when it is
    // wider than high, since the tube needs a direction.
    float end = std::max(size.y - size.x, 1e-3f) / 2;
    recipe.tube = {{{0, -end, 0}, size.x}, {{0, end, 0}, size.x}};
    recipe.round = true;
    recipe.detail = 1;
    Shape shape = MakeTube(recipe);
    // A tube has only one width, so a different depth is stretched in afterwards.
    for (Vec3& p : shape.points) p.z *= size.z / size.x;
    return shape;
}

// Starts from an icosahedron and splits each triangle into four for every step of detail after the
// first: detail 1 has 20 triangles, 2 has 80, and 5, the most, has 5120.
static Shape MakeBall(Vec3 size, int detail) {
    static const float g = (1 + std::sqrt(5.0f)) / 2;
    Shape shape{{{-1, g, 0},
                 {1, g, 0},
                 {-1, -g, 0},
                 {1, -g, 0},
                 {0, -1, g},
                 {0, 1, g},
                 {0, -1, -g},
                 {0, 1, -g},
                 {g, 0, -1},
                 {g, 0, 1},
                 {-g, 0, -1},
                 {-g, 0, 1}},
                {{0, 11, 5},  {0, 5, 1},  {0, 1, 7},  {0, 7, 10}, {0, 10, 11}, {1, 5, 9}, {5, 11, 4},
                 {11, 10, 2}, {10, 7, 6}, {7, 1, 8},  {3, 9, 4},  {3, 4, 2},   {3, 2, 6}, {3, 6, 8},
                 {3, 8, 9},   {4, 9, 5},  {2, 4, 11}, {6, 2, 10}, {8, 6, 7},   {9, 8, 1}}};
    for (int step = 1; step < std::min(detail, 5); step++) {
        std::vector<Shape::Triangle> finer;
        for (auto [a, b, c] : shape.triangles) {
            // The middles are made anew for each triangle, so those on shared edges exist twice
            // until Weld joins them.
            auto first = static_cast<uint32_t>(shape.points.size());
            for (auto [from, to] : {std::pair{a, b}, {b, c}, {c, a}})
                shape.points.push_back((shape.points[from].Normalized() + shape.points[to].Normalized()) / 2);
            uint32_t ab = first, bc = first + 1, ca = first + 2;
            finer.insert(finer.end(), {{a, ab, ca}, {ab, b, bc}, {ca, bc, c}, {ab, bc, ca}});
        }
        shape.triangles = std::move(finer);
    }
    for (Vec3& p : shape.points) {
        // The points are moved onto the sphere before it is stretched to its size, so a flat or
        // long ball stays smooth.
        p = p.Normalized() / 2;
        p = {p.x * size.x, p.y * size.y, p.z * size.z};
    }
    Weld(shape);
    TurnOutwards(shape);
    return shape;
}

// Cuts a stone from a block, like a real one, with planes that lie evenly but not regularly around it.
static Shape MakeStone(const PartRecipe& recipe) {
    using Face = std::vector<Vec3>;
    // The stone starts as a cube from -1 to 1, kept as faces with their corners in order. Each cut
    // trims the faces and adds a new one, and the body stays convex, which the sorting and the
    // fans of triangles below rely on.
    std::vector<Face> faces;
    for (float s : {-1.0f, 1.0f}) {
        faces.push_back({{s, -1, -1}, {s, 1, -1}, {s, 1, 1}, {s, -1, 1}});
        faces.push_back({{-1, s, -1}, {-1, s, 1}, {1, s, 1}, {1, s, -1}});
        faces.push_back({{-1, -1, s}, {1, -1, s}, {1, 1, s}, {-1, 1, s}});
    }
    Random random(static_cast<uint64_t>(recipe.seed));
    int cuts = recipe.detail > 0 ? recipe.detail : 14;
    for (int i = 0; i < cuts; i++) {
        // Goes down in even steps while turning 2.4 radians each time, close to the golden angle,
        // so the planes spread over the whole sphere. With 14 cuts y runs from 0.93 to -0.93.
        float y = 1 - 2 * (static_cast<float>(i) + 0.5f) / static_cast<float>(cuts),
              angle = 2.4f * static_cast<float>(i);
        float flat = std::sqrt(1 - y * y);
        Vec3 normal =
            (Vec3{flat * std::cos(angle), y, flat * std::sin(angle)} + random.InUnitSphere() * 0.35f)
                .Normalized();
        // Below 1, the distance of the cube's sides, so a plane reaches into the block; above 0,
        // so the middle is never cut away. The same seed gives the same stone as long as the order
        // of the random calls stays.
        float distance = random.Float(0.72f, 0.98f);
        Face cut;
        for (Face& face : faces) {
            Face kept;
            for (size_t p = 0; p < face.size(); p++) {
                Vec3 a = face[p], b = face[(p + 1) % face.size()];
                float da = Dot(a, normal) - distance, db = Dot(b, normal) - distance;
                if (da <= 0) kept.push_back(a);
                // Goes on only when the edge crosses the plane, so da - db isn't 0. With da = 0.3
                // and db = -0.1 the new point lies at 0.75 of the edge.
                if ((da <= 0) == (db <= 0)) continue;
                kept.push_back(a + (b - a) * (da / (da - db)));
                cut.push_back(kept.back());
            }
            face = std::move(kept);
        }
        // The new face: the cut points in their order around the normal.
        Vec3 right = Quat::Look(normal).Right(), up = Quat::Look(normal).Up(), middle;
        // A plane that meets nothing, because earlier cuts went deeper, leaves `cut` empty. Then
        // nothing is divided here, and the empty face gives no triangles.
        for (Vec3 p : cut) middle += p / static_cast<float>(cut.size());
        std::sort(cut.begin(), cut.end(), [&](Vec3 a, Vec3 b) {
            a = a - middle, b = b - middle;
            return std::atan2(Dot(a, up), Dot(a, right)) < std::atan2(Dot(b, up), Dot(b, right));
        });
        faces.push_back(std::move(cut));
    }

    Shape shape;
    Vec3 half = recipe.stone / 2;
    for (const Face& face : faces) {
        auto first = static_cast<uint32_t>(shape.points.size());
        for (Vec3 p : face) shape.points.push_back({p.x * half.x, p.y * half.y, p.z * half.z});
        for (uint32_t i = 2; i < face.size(); i++)
            shape.triangles.push_back({first, first + i - 1, first + i});
    }
    Weld(shape);
    // The stone lies around the origin, so the triangles that face it have to be turned round.
    for (Shape::Triangle& t : shape.triangles)
        if (Dot(shape.Normal(t), shape.points[t.a]) < 0) std::swap(t.b, t.c);
    return shape;
}

static Shape MakeBox(Vec3 size, float bevel) {
    Vec3 half = size / 2;
    // A larger bevel would push the points past the middle of the box.
    float b = std::min({bevel, half.x, half.y, half.z});
    Shape shape;
    // Each corner has three points, one on each of its sides. Without a bevel they lie at the same place.
    for (int corner = 0; corner < 8; corner++) {
        // The bits of the number give the side on x, y and z. The point on the side across an axis
        // has the index corner * 3 + axis: corner 5 lies at +x, -y and +z, and its point on the y
        // side is 16.
        Vec3 s{corner & 1 ? 1.0f : -1.0f, corner & 2 ? 1.0f : -1.0f, corner & 4 ? 1.0f : -1.0f};
        shape.points.push_back({s.x * half.x, s.y * (half.y - b), s.z * (half.z - b)});
        shape.points.push_back({s.x * (half.x - b), s.y * half.y, s.z * (half.z - b)});
        shape.points.push_back({s.x * (half.x - b), s.y * (half.y - b), s.z * half.z});
    }
    auto quad = [&](uint32_t a, uint32_t b2, uint32_t c, uint32_t d) {
        shape.triangles.push_back({a, b2, c});
        shape.triangles.push_back({a, c, d});
    };
    for (uint32_t axis = 0; axis < 3; axis++) {
        uint32_t side = 1u << axis, u = 1u << (axis + 1) % 3, v = 1u << (axis + 2) % 3;
        for (uint32_t at : {0u, side}) // a side
            quad(at * 3 + axis, (at | u) * 3 + axis, (at | u | v) * 3 + axis, (at | v) * 3 + axis);
        // The strip along an edge joins the points of the two sides that meet there. Without a
        // bevel the strips and the corner triangles have no area, and Weld leaves just 12
        // triangles.
        uint32_t first = (axis + 1) % 3, second = (axis + 2) % 3;
        for (uint32_t at : {0u, u, v, u | v}) // the edges along this axis
            quad(at * 3 + first, (at | side) * 3 + first, (at | side) * 3 + second, at * 3 + second);
    }
    for (uint32_t corner = 0; corner < 8; corner++)
        shape.triangles.push_back({corner * 3, corner * 3 + 1, corner * 3 + 2});
    Weld(shape);
    // The pieces above are listed without regard to their direction. The box is convex around the
    // origin, so a triangle must face the way its corners lie, and each can be tested alone.
    for (Shape::Triangle& t : shape.triangles)
        if (Dot(shape.Normal(t), shape.points[t.a] + shape.points[t.b] + shape.points[t.c]) < 0)
            std::swap(t.b, t.c);
    return shape;
}

// Cuts triangles where they cross a plane, so that the shape can bend there.
static void Cut(Shape& shape, Vec3 normal, float distance) {
    std::vector<Shape::Triangle> triangles;
    for (auto [a, b, c] : shape.triangles) {
        // Holds what lies below the plane and above it. Corners on the plane belong to both. A
        // triangle with one corner below gives a triangle there and a four-sided piece above,
        // which is split in two. No triangle may lie in the plane itself, or both sides would keep
        // it.
        std::vector<uint32_t> sides[2];
        uint32_t corners[3] = {a, b, c};
        for (int i = 0; i < 3; i++) {
            Vec3 p = shape.points[corners[i]], q = shape.points[corners[(i + 1) % 3]];
            float dp = Dot(p, normal) - distance, dq = Dot(q, normal) - distance;
            if (dp <= 0) sides[0].push_back(corners[i]);
            if (dp >= 0) sides[1].push_back(corners[i]);
            if (dp * dq >= 0) continue;
            // Both triangles at an edge make this point, and Weld joins them again. p and q are
            // copies, so the growing list doesn't disturb them.
            auto cut = static_cast<uint32_t>(shape.points.size());
            shape.points.push_back(p + (q - p) * (dp / (dp - dq)));
            sides[0].push_back(cut);
            sides[1].push_back(cut);
        }
        for (const std::vector<uint32_t>& side : sides)
            for (size_t i = 2; i < side.size(); i++) triangles.push_back({side[0], side[i - 1], side[i]});
    }
    shape.triangles = std::move(triangles);
    Weld(shape);
}

static Shape MakeSheet(const PartRecipe& recipe, const std::vector<Vec2>& outline) {
    Shape shape;
    for (Vec2 p : outline) shape.points.push_back({p.x, p.y, 0});
    for (auto [a, b, c] : Triangulate(outline)) shape.triangles.push_back({a, b, c});
    // A fold and a bend only move points, so the flat sheet first needs points where it is to give
    // way: along x = 0 for the fold, and between the bands for the bend that Deform does later.
    if (recipe.fold != 0) Cut(shape, Vec3::Right, 0);
    if (recipe.bend != 0) {
        Bounds bounds;
        for (Vec3 p : shape.points) bounds.Add(p);
        int bands = recipe.detail > 0 ? recipe.detail : 4;
        for (int i = 1; i < bands; i++)
            Cut(shape, Vec3::Up,
                LerpUnclamped(bounds.min.y, bounds.max.y, static_cast<float>(i) / static_cast<float>(bands)));
    }

    // Adds the back, and a rim along the edges that belong to only one triangle.
    auto count = static_cast<uint32_t>(shape.points.size());
    // Edges are kept with their direction. Neighbours run along a shared edge in opposite ways, so
    // an edge without its reverse lies on the border. This has to be done before the back adds its
    // own triangles.
    std::map<std::pair<uint32_t, uint32_t>, int> edges;
    for (auto [a, b, c] : shape.triangles)
        for (auto edge : {std::pair{a, b}, {b, c}, {c, a}}) edges[edge]++;
    // A point of the back has the index of its front point plus `count`, which the back and the
    // rim build on.
    for (size_t i = 0; i < count; i++) {
        shape.points.push_back(shape.points[i] + Vec3::Forward * (recipe.thickness / 2));
        shape.points[i].z -= recipe.thickness / 2;
    }
    // The number of triangles is taken before the loop, because the list grows while it runs. The
    // back is turned the other way round.
    for (size_t i = 0, front = shape.triangles.size(); i < front; i++) {
        auto [a, b, c] = shape.triangles[i];
        shape.triangles.push_back({a + count, c + count, b + count});
    }
    for (const auto& [edge, uses] : edges) {
        auto [a, b] = edge;
        if (recipe.thickness <= 0 || edges.contains({b, a})) continue;
        shape.triangles.push_back({b, a, a + count});
        shape.triangles.push_back({b, a + count, b + count});
    }
    for (Vec3& p : shape.points) p.z += std::abs(p.x) * recipe.fold;
    // A sheet without thickness has no volume whose sign could tell the direction.
    if (recipe.thickness > 0) TurnOutwards(shape);
    return shape;
}

// Tapers first, then bends, then roughens. The bounds from the start still hold for the bend, as
// tapering doesn't change the height. Only points move, so a shape without points along its height
// can't curve.
static void Deform(Shape& shape, const PartRecipe& recipe) {
    Bounds bounds;
    for (Vec3 p : shape.points) bounds.Add(p);
    Vec3 size = bounds.max - bounds.min;
    if (recipe.taper != 1 && size.y > 0) {
        for (Vec3& p : shape.points) {
            // With a taper of 0.5 the bottom keeps its size, the middle has 0.75 of it and the top
            // half.
            float scale = LerpUnclamped(1, recipe.taper, (p.y - bounds.min.y) / size.y);
            p = {p.x * scale, p.y, p.z * scale};
        }
        Weld(shape); // the top may be a point now
    }
    if (recipe.bend != 0 && size.y > 0) {
        // The height becomes an arc: 2 m bent by 90 degrees have a radius of 1.27. The bottom
        // stays where it is, the top leans towards +z, and the length is kept along z = 0.
        float radius = size.y / (recipe.bend * DegToRad);
        for (Vec3& p : shape.points) {
            float angle = (p.y - bounds.min.y) / radius, reach = radius - p.z;
            p = {p.x, bounds.min.y + reach * std::sin(angle), radius - reach * std::cos(angle)};
        }
    }
    if (recipe.rough != 0) {
        // About three hills fit along the longest side, so the roughness looks alike on small and
        // large shapes.
        float cells = 3 / std::max({size.x, size.y, size.z, 1e-3f});
        // Each seed uses three noises, one per axis, so neighbouring seeds must lie 3 apart to
        // share none. The shift depends only on the place, so points at the same place stay
        // together and the skin doesn't tear.
        auto seed = static_cast<uint32_t>(recipe.seed) * 3;
        for (Vec3& p : shape.points) {
            Vec3 at = p * cells + Vec3{0.5f, 0.5f, 0.5f};
            p += Vec3{Noise(at, seed), Noise(at, seed + 1), Noise(at, seed + 2)} * recipe.rough;
        }
    }
}

// The first kind that is set wins, in the order of the tests, and a recipe with none of them gives
// an empty shape. Lists too short for their kind count as not set.
Shape MakeShape(const PartRecipe& recipe) {
    Shape shape;
    if (recipe.box != Vec3::Zero)
        shape = MakeBox(recipe.box, recipe.bevel);
    else if (recipe.ball != Vec3::Zero)
        shape = MakeBall(recipe.ball, recipe.detail > 0 ? recipe.detail : 2);
    else if (recipe.stone != Vec3::Zero)
        shape = MakeStone(recipe);
    else if (recipe.cylinder != Vec3::Zero)
        shape = MakeCylinder(recipe, recipe.cylinder);
    else if (recipe.capsule != Vec3::Zero)
        shape = MakeCapsule(recipe);
    else if (recipe.lathe.size() > 1)
        shape = MakeRings(recipe, recipe.lathe, true);
    else if (recipe.loft.size() > 1)
        shape = MakeRings(recipe, recipe.loft, false);
    else if (recipe.tube.size() > 1)
        shape = MakeTube(recipe);
    else if (recipe.sheet.size() > 2)
        shape = MakeSheet(recipe, recipe.sheet);
    else if (recipe.fin.size() > 2) {
        // A fin is a sheet turned a quarter round the y axis, which leaves the directions of its
        // triangles right. It is turned before Deform, so a fin bends within its own plane and not
        // out of it.
        shape = MakeSheet(recipe, recipe.fin);
        for (Vec3& p : shape.points) p = {-p.z, p.y, p.x};
    }
    Deform(shape, recipe);
    return shape;
}
