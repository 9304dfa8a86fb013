/*
 * Turns a tree of part recipes into one list of vertices and indices. A first pass walks the tree,
 * adds bones, and records a piece with its frame for each copy that has triangles. A second pass
 * draws the pieces once all bones are known, so a skin can name a bone that a later part adds.
 * Shading comes last, because its rays must meet the whole model. The results pile up in the
 * assembler's members, so each one serves a single run.
 */
#include "engine/recipes/MeshBuilder.h"
#include "engine/core/Log.h"
#include "engine/math/Math.h"
#include "engine/math/Random.h"
#include "engine/recipes/MeshRecipe.h"
#include "engine/recipes/Noise.h"
#include "engine/recipes/Shape.h"
#include "engine/recipes/TriangleTree.h"
#include <unordered_map>

// A cosine of 0.6 is an angle of about 53 degrees.
static constexpr float CreaseCosine = 0.6f; // smooth parts have an edge where the angle between two sides is larger
static constexpr float SwayShare = 0.3f; // how far wind moves the end of a part with a sway of 1, as part of its length
static constexpr int ShadeRays = 48;
static constexpr float SameJoint = 0.001f;                 // metres
static constexpr Color ShadeColor{0.16f, 0.12f, 0.26f, 1}; // colour of the darkest corners

namespace {
// Where a part stands in the model.
struct Frame {
    Mat4 matrix;
    // Kept beside the matrix, which also holds scales and reflections that a rotation can't
    // express.
    Quat rotation;
    // The nearest bone above, as an index into the mesh's bones; -1 if there is none. Nested parts
    // inherit it.
    int bone = -1;
    int copy = 1;
    bool isMirrored = false;
};

class Assembler {
public:
    explicit Assembler(std::string_view file) : _file(file) {}
    MeshData Run(const MeshRecipe& recipe);

private:
    struct Piece {
        const PartRecipe* part;
        // Points into `_shapes`, whose unique pointers keep the address valid while that vector
        // grows.
        const Shape* shape;
        Frame frame;
        uint32_t seed;
        std::vector<uint8_t> chain; // the bones along which the part bends
    };

    void Add(const std::vector<PartRecipe>& parts, const Frame& frame);
    void AddCopies(const PartRecipe& part, const Shape* shape, Frame frame);
    void AddCopy(const PartRecipe& part, const Shape* shape, Frame frame);
    int AddBone(const std::string& name, const Frame& frame);
    int FindBone(std::string_view name) const;
    void FindChain(Piece& piece);
    void Draw(const Piece& piece);
    void Bind(const Piece& piece, MeshData::Vertex& vertex);
    void Shade(const MeshRecipe& recipe);

    std::string_view _file;
    MeshData _mesh;
    std::vector<Vec3> _joints; // of the bones, in the model
    // Rotations of the bones in the model, with the same indices as `_joints` and the mesh's
    // bones.
    std::vector<Quat> _turns;
    std::vector<std::unique_ptr<Shape>> _shapes;
    std::vector<Piece> _pieces;
};
} // namespace

// A reflection at x = 0 keeps turns around x and reverses those around y and z: 30 degrees around
// y become -30.
static Quat Mirrored(Quat q) { return {q.x, -q.y, -q.z, q.w}; }

// The matrix already contains the reflection, so it takes the turn as it is. The rotation has
// none, so the turn must be mirrored before it is added.
static void Place(Frame& frame, Vec3 at, Quat turn, Vec3 scale) {
    frame.matrix = frame.matrix * Mat4::Pose(at, turn, scale);
    frame.rotation = frame.rotation * (frame.isMirrored ? Mirrored(turn) : turn);
}

// In the third copy of a mirrored part, "Leg#_R" becomes "Leg3_L". Skins go through the same
// function, so each copy finds its own bones.
static std::string BoneName(std::string name, const Frame& frame) {
    if (size_t sign = name.find('#'); sign != std::string::npos)
        name.replace(sign, 1, Format("{}", frame.copy));
    if (frame.isMirrored && name.ends_with("_R")) name.back() = 'L';
    return name;
}

void Assembler::Add(const std::vector<PartRecipe>& parts, const Frame& frame) {
    for (const PartRecipe& part : parts) {
        _shapes.push_back(std::make_unique<Shape>(MakeShape(part)));
        const Shape* shape = _shapes.back().get();
        AddCopies(part, shape, frame);
        if (!part.mirror) continue;
        Frame mirrored = frame;
        // The reflection comes before the part's own `at`, so a part at x = 0.2 gets its twin at
        // -0.2.
        mirrored.matrix = mirrored.matrix * Mat4::Pose(Vec3::Zero, Quat::Identity, {-1, 1, 1});
        // Toggled, not set: a mirrored part inside a mirrored one is the right way round again.
        mirrored.isMirrored = !mirrored.isMirrored;
        AddCopies(part, shape, mirrored);
    }
}

void Assembler::AddCopies(const PartRecipe& part, const Shape* shape, Frame frame) {
    // The seed depends on the part alone, so a model looks the same at each load, and a mirrored
    // row strays just like its original.
    Random random(static_cast<uint64_t>(part.seed) * 7919 + 17);
    const RepeatRecipe& repeat = part.repeat;
    for (int i = 0; i < std::max(repeat.count, 1); i++) {
        // A part that isn't repeated keeps the copy number of the repeated group around it.
        if (repeat.count > 1) frame.copy = i + 1;
        // The steps build on each other: with a move of 2 and a scale of 0.5, three copies stand
        // at 0, 2 and 3, as the second step is already halved.
        if (i > 0) Place(frame, repeat.move, Quat::Euler(repeat.turn), Vec3::One * repeat.scale);
        // Random differences go into a frame of their own, so they don't add up along the row.
        Frame strayed = frame;
        auto stray = [&](Vec3 by) {
            // Braces fix the order in which the random numbers are drawn; as arguments of a
            // function call they could come in another order on another compiler.
            return Vec3{random.Float(-by.x, by.x), random.Float(-by.y, by.y), random.Float(-by.z, by.z)};
        };
        Vec3 move = stray(repeat.moveBy), turn = stray(repeat.turnBy);
        float scale = 1 + random.Float(-repeat.scaleBy, repeat.scaleBy);
        Place(strayed, move, Quat::Euler(turn), Vec3::One * scale);
        AddCopy(part, shape, strayed);
    }
}

void Assembler::AddCopy(const PartRecipe& part, const Shape* shape, Frame frame) {
    Place(frame, part.at, Quat::Euler(part.turn), part.scale);
    // The frame is already placed here, so the joint lies at the part's `at`. The piece and the
    // nested parts below then belong to this bone.
    if (!part.bone.empty()) frame.bone = AddBone(BoneName(part.bone, frame), frame);
    // The number of pieces so far makes copies of one part differ in tint. A piece added earlier
    // in the recipe therefore changes the tints of later ones.
    auto seed = static_cast<uint32_t>(part.seed) * 31 + static_cast<uint32_t>(_pieces.size());
    if (!shape->triangles.empty()) _pieces.push_back({&part, shape, frame, seed, {}});
    Add(part.parts, frame);
}

// The first match wins: if two bones share a name, skins use the earlier one.
int Assembler::FindBone(std::string_view name) const {
    for (size_t i = 0; i < _mesh.bones.size(); i++)
        if (_mesh.bones[i].name == name) return static_cast<int>(i);
    return -1;
}

// Recipes that are used together, like a body and its clothes, may have the same bones: each is added once.
int Assembler::AddBone(const std::string& name, const Frame& frame) {
    Vec3 joint = frame.matrix.Point(Vec3::Zero);
    if (int known = FindBone(name); known >= 0) {
        if (Distance(_joints[static_cast<size_t>(known)], joint) < SameJoint) return known;
        LogWarning("{}: bone: there are two called \"{}\"", _file, name);
    }
    MeshData::Bone bone{name, frame.bone, joint, frame.rotation};
    // Below another bone, the pose is stored relative to it, with that bone's rotation undone.
    // Bones without a parent keep their pose in the model.
    if (frame.bone >= 0) {
        Quat back = _turns[frame.bone].Inverse();
        bone.position = back * (joint - _joints[frame.bone]);
        bone.rotation = back * frame.rotation;
    }
    _mesh.bones.push_back(std::move(bone));
    _joints.push_back(joint);
    _turns.push_back(frame.rotation);
    return static_cast<int>(_mesh.bones.size()) - 1;
}

static Color ColorAt(const PartRecipe& part, float place) {
    const std::vector<Color>& colors = part.color.colors;
    if (!part.bands || colors.empty()) return part.color.At(place);
    // With three colors, a place of 0.5 gives 1.5 and so the second color. A place of 1 gives 3,
    // which is brought back to the last index.
    auto band = static_cast<size_t>(Clamp01(place) * static_cast<float>(colors.size()));
    return colors[std::min(band, colors.size() - 1)];
}

// For each corner of each triangle, the mean normal of the triangles around that point, without those beyond an edge.
static std::vector<Vec3> SmoothNormals(const Shape& shape) {
    std::vector<std::vector<Vec3>> around(shape.points.size());
    for (const Shape::Triangle& t : shape.triangles)
        for (uint32_t corner : {t.a, t.b, t.c}) around[corner].push_back(shape.Normal(t));
    std::vector<Vec3> normals;
    for (const Shape::Triangle& t : shape.triangles) {
        Vec3 own = shape.Normal(t).Normalized();
        for (uint32_t corner : {t.a, t.b, t.c}) {
            Vec3 sum;
            // `own` has length 1, so this compares cosines without normalizing `side`. A triangle
            // without area has a zero normal and is left out.
            for (Vec3 side : around[corner])
                if (Dot(side, own) > CreaseCosine * side.Length()) sum += side;
            normals.push_back(sum.Normalized());
        }
    }
    return normals;
}

void Assembler::Draw(const Piece& piece) {
    const PartRecipe& part = *piece.part;
    const Shape& shape = *piece.shape;
    const Mat4& matrix = piece.frame.matrix;
    // The triangles of a mirrored part would show their backs, so they are turned round.
    bool flip = Dot(Cross(matrix.Direction(Vec3::Right), matrix.Direction(Vec3::Up)),
                    matrix.Direction(Vec3::Forward)) < 0;
    // Measured before placing, so the colors follow the part's own axes however it is turned.
    Bounds bounds;
    for (Vec3 p : shape.points) bounds.Add(p);
    Vec3 size = bounds.max - bounds.min;
    float Vec3::*axis = part.along == MeshAxis::x   ? &Vec3::x
                        : part.along == MeshAxis::y ? &Vec3::y
                                                    : &Vec3::z;
    // A shape that is flat along the axis has no length to divide by; all of it gets the first
    // color.
    auto placeOf = [&](Vec3 p) { return size.*axis > 0 ? (p.*axis - bounds.min.*axis) / size.*axis : 0; };
    Vec3 foot = matrix.Point(Vec3::Zero);

    Shape placed{{}, shape.triangles};
    for (Vec3 p : shape.points) placed.points.push_back(matrix.Point(p));
    if (flip)
        for (Shape::Triangle& t : placed.triangles) std::swap(t.b, t.c);
    std::vector<Vec3> normals;
    // Taken from the placed points, so that uneven scales are already in the normals.
    if (part.smooth) normals = SmoothNormals(placed);

    std::vector<MeshData::Vertex> drawn;
    drawn.reserve(placed.triangles.size() * 3); // `known` points into this vector, which must not move
    std::unordered_map<std::string_view, uint32_t> known;
    auto first = static_cast<uint32_t>(_mesh.vertices.size());
    for (size_t i = 0; i < placed.triangles.size(); i++) {
        auto [a, b, c] = placed.triangles[i];
        Vec3 side = placed.Normal(placed.triangles[i]).Normalized();
        Vec3 middle = (shape.points[a] + shape.points[b] + shape.points[c]) / 3;
        // Triangles of one flat side have one tint.
        auto step = [](float v) { return ToInt(std::round(v * 50)); };
        // Directions are rounded to fiftieths, so 0.699 and 0.701 both give 35 and share a tint.
        float tint =
            1 + part.tint * (CellNoise(step(side.x), step(side.y), step(side.z), piece.seed) * 2 - 1);
        // Tested on the placed side, so a turned part still has its top color towards the sky. A y
        // of 0.7 is a slope of about 45 degrees.
        bool isTop = !part.top.colors.empty() && side.y > 0.7f;
        for (uint32_t corner : {a, b, c}) {
            MeshData::Vertex vertex;
            vertex.position = placed.points[corner];
            vertex.normal = part.smooth ? normals[i * 3 + (corner == a ? 0 : corner == b ? 1 : 2)] : side;
            // With bands, the triangle's middle chooses one color for all three corners, which
            // keeps the borders hard. Otherwise each corner has its own and they blend.
            Color color = isTop ? part.top.colors[0]
                                : ColorAt(part, placeOf(part.bands ? middle : shape.points[corner]));
            if (!part.smooth) color = (color * tint).WithAlpha(color.a);
            vertex.color = ToPixel(color);
            // These are no texture coordinates: x holds the glow, which Shade reads again, and y
            // how far wind moves the vertex. With a sway of 1, a point 2 metres from the foot gets
            // 0.6.
            vertex.uv = {part.glow, part.sway * SwayShare * Distance(vertex.position, foot)};
            // Must come before the search for equal vertices, as bones and weights are among the
            // bytes compared.
            Bind(piece, vertex);

            drawn.push_back(vertex);
            // The key views the stored vertex, not the local one, which ends with this turn of the
            // loop.
            std::string_view bytes(reinterpret_cast<const char*>(&drawn.back()), sizeof vertex);
            auto [found, isNew] = known.try_emplace(bytes, first + static_cast<uint32_t>(drawn.size()) - 1);
            if (!isNew) drawn.pop_back();
            _mesh.indices.push_back(found->second);
        }
    }
    _mesh.vertices.insert(_mesh.vertices.end(), drawn.begin(), drawn.end());
}

void Assembler::FindChain(Piece& piece) {
    for (const std::string& name : piece.part->skin) {
        std::string wanted = BoneName(name, piece.frame);
        if (int bone = FindBone(wanted); bone >= 0)
            piece.chain.push_back(static_cast<uint8_t>(bone));
        else
            LogWarning("{}: skin: there is no bone \"{}\"", _file, wanted);
    }
}

// Starts on the first bone and moves on at each joint the vertex has reached, so at most two
// neighbours of the chain share it.
void Assembler::Bind(const Piece& piece, MeshData::Vertex& vertex) {
    const std::vector<uint8_t>& chain = piece.chain;
    vertex.bones[0] = !chain.empty() ? chain[0] : static_cast<uint8_t>(std::max(piece.frame.bone, 0));
    for (size_t i = 1; i < chain.size(); i++) {
        Vec3 joint = _joints[chain[i]], before = joint - _joints[chain[i - 1]];
        Vec3 after = i + 1 < chain.size() ? _joints[chain[i + 1]] - joint : before;
        // With `soft` at 0.5 and bones of 0.4 and 0.3, the bend takes 0.15 on each side of the
        // joint.
        float reach = piece.part->soft * std::min(before.Length(), after.Length());
        // Measured along the mean direction of both bones. At the joint itself this is 0, which
        // gives a weight of one half.
        float past = Dot(vertex.position - joint, (before.Normalized() + after.Normalized()).Normalized());
        float weight = SmoothStep(InverseLerp(-reach, reach, past));
        // The chain is in order, so a vertex that lies before this joint isn't affected by later
        // ones.
        if (weight <= 0) break;
        vertex.bones[0] = chain[i];
        vertex.bones[1] = chain[i - 1];
        vertex.weights[0] = static_cast<uint8_t>(weight * 255 + 0.5f);
        // Taken as the rest, so that rounding can't move the sum away from 255.
        vertex.weights[1] = static_cast<uint8_t>(255 - vertex.weights[0]);
    }
}

// Corners and hollows see less of the sky: their vertices get darker.
void Assembler::Shade(const MeshRecipe& recipe) {
    TriangleTree tree(_mesh);
    Bounds bounds = _mesh.GetBounds();
    float size = (bounds.max - bounds.min).Length(), distance = std::clamp(size * 0.3f, 0.05f, 2.5f);
    for (MeshData::Vertex& vertex : _mesh.vertices) {
        // Parts that glow give their own light and stay as bright as they are.
        if (vertex.uv.x > 0) continue;
        Quat out = Quat::FromTo(Vec3::Up, vertex.normal);
        // Starts slightly above the surface, or the rays would hit the triangle they come from.
        Vec3 from = vertex.position + vertex.normal * (size * 1e-3f);
        float open = 0;
        for (int i = 0; i < ShadeRays; i++) {
            // The rays are spread over the half sphere, with more of them near the normal, where light counts more.
            float part = (static_cast<float>(i) + 0.5f) / ShadeRays, flat = std::sqrt(part),
                  angle = 2.39996f * static_cast<float>(i);
            Vec3 direction = out * Vec3{flat * std::cos(angle), std::sqrt(1 - part), flat * std::sin(angle)};
            // The ground is the plane y = 0: from a height of 0.1, a direction with y = -0.5 meets
            // it after 0.2.
            bool meetsGround = recipe.ground && direction.y < 0 && -from.y / direction.y < distance;
            if (!meetsGround && !tree.IsBlocked(from, direction, distance)) open++;
        }
        // With a recipe's shade of 0.5 and 24 of 48 rays open, this is 0.25; a red of 200 then
        // becomes 158.
        float shade = recipe.shade * (1 - open / ShadeRays);
        auto darker = [&](uint8_t part, float left) {
            return static_cast<uint8_t>(static_cast<float>(part) * LerpUnclamped(1, left, shade) + 0.5f);
        };
        Pixel& color = vertex.color;
        color = {darker(color.r, ShadeColor.r), darker(color.g, ShadeColor.g), darker(color.b, ShadeColor.b),
                 color.a};
    }
}

MeshData Assembler::Run(const MeshRecipe& recipe) {
    Add(recipe.parts, Frame{});
    for (Piece& piece : _pieces) {
        FindChain(piece);
        Draw(piece);
    }
    if (recipe.shade > 0) Shade(recipe);
    return std::move(_mesh);
}

MeshData Assemble(const MeshRecipe& recipe, std::string_view file) { return Assembler(file).Run(recipe); }
