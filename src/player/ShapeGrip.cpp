#include "player/ShapeGrip.h"
#include "engine/math/Math.h"
#include "engine/recipes/Mesh.h"
#include "engine/scene/Object.h"
#include "items/Item.h"

// Metres, as in the model of the hand
static constexpr float PalmThickness = 0.018f; // from the middle of the hand to the palm
static constexpr float PalmLength = 0.065f;    // from the wrist to the middle of the palm
static constexpr float FingerRoot = 0.085f;    // from the wrist
static constexpr float FingerLength = 0.13f;   // more than they have, so that they close firmly
static constexpr float FistDegrees = 235;      // by which the fingers of a fist are bent

static constexpr float OneHandWidth = 0.22f; // wider items need both hands
static constexpr float GripHeight = 0.35f;   // share of the way from an item's middle down to its bottom
static constexpr float Upright = 1.2f;       // height by width
static constexpr float TurnAround = 12;      // degrees that the hand comes from behind
static constexpr float ThumbAround = 0.75f;
static constexpr Vec3 FlatHand{0.12f, 0.12f, 0.1f}, HollowHand{0.22f, 0.2f, 0.15f};

namespace {
// An item's mesh as the holder sees it, around its middle.
class SeenMesh {
public:
    SeenMesh(const ::Mesh& mesh, const Item& item)
        : _data(mesh.Data()), _middle(mesh.GetBounds().Center()), _scale(item.object.LocalScale()),
          _turn(Quat::Euler(item.HeldRot())) {}

    Bounds Size() const {
        Bounds size;
        for (uint32_t vertex : _data.indices) size.Add(Seen(vertex));
        return size;
    }

    // What the mesh measures at that height.
    Bounds SliceAt(float height) const {
        Bounds slice;
        for (size_t i = 0; i < _data.indices.size(); i++) {
            Vec3 a = Seen(_data.indices[i]), b = Seen(_data.indices[i % 3 == 2 ? i - 2 : i + 1]);
            if ((a.y > height) != (b.y > height)) slice.Add(Lerp(a, b, (height - a.y) / (b.y - a.y)));
        }
        return slice;
    }

    Pose ToItem(Vec3 place, Quat turn) const {
        Quat back = _turn.Inverse();
        return {_middle * _scale + back * place, back * turn};
    }

private:
    Vec3 Seen(uint32_t vertex) const {
        return _turn * ((_data.vertices[vertex].position - _middle) * _scale);
    }

    const MeshData& _data;
    Vec3 _middle, _scale;
    Quat _turn;
};
} // namespace

// Fingers point along x, the palm faces down, the right thumb points along z.
static Quat HandTurn(Vec3 thumb, Vec3 back) { return Quat::Look(thumb, back); }

static ShapeGrip HoldBeside(const SeenMesh& mesh, const Bounds& slice, float sign) {
    float side = sign > 0 ? slice.max.x : slice.min.x;
    Vec3 wrist{side + sign * PalmThickness, slice.Center().y, slice.Center().z - PalmLength};
    return {mesh.ToItem(wrist, HandTurn(Vec3::Up, Vec3::Right * sign)), FlatHand};
}

static ShapeGrip CloseAround(const SeenMesh& mesh, const Bounds& slice) {
    float radius = (slice.Extents().x + slice.Extents().z) / 2;
    float bend = FingerLength / (radius + PalmThickness) * RadToDeg / FistDegrees;
    Quat around = Quat::Euler(0, -TurnAround, 0);
    Vec3 wrist = slice.Center() + around * Vec3{radius + PalmThickness, 0, -FingerRoot};
    bend = std::clamp(bend, 0.2f, 0.85f);
    return {mesh.ToItem(wrist, HandTurn(Vec3::Up, around * Vec3::Right)), {bend, bend, ThumbAround}};
}

static ShapeGrip LetLie(const SeenMesh& mesh, const Bounds& size) {
    Quat around = Quat::Euler(0, -TurnAround, 0);
    Vec3 wrist = Vec3{0, size.min.y - PalmThickness, 0} - around * Vec3::Forward * PalmLength;
    return {mesh.ToItem(wrist, HandTurn(around * Vec3::Right, -Vec3::Up)), HollowHand};
}

std::optional<ShapeGrip> ShapeGrip::Of(const Item& item, bool right) {
    const ::Mesh* model = item.Mesh();
    if (!model || model->Data().indices.empty()) return {};
    SeenMesh mesh(*model, item);
    Bounds size = mesh.Size();
    Vec3 half = size.Extents();
    Bounds slice = mesh.SliceAt(size.Center().y - half.y * GripHeight);
    if (slice.IsEmpty()) slice = size; // a sheet without any height
    if (half.x * 2 > OneHandWidth) return HoldBeside(mesh, slice, right ? 1.0f : -1.0f);
    if (!right) return {};
    return half.y > half.x * Upright ? CloseAround(mesh, slice) : LetLie(mesh, size);
}
