#include "engine/text/GlyphShape.h"
#include "engine/math/Math.h"

// How far a straight edge may be from its curve, in texels.
static constexpr float Tolerance = 0.04f;
// The processor handles this many neighbours in a row at once.
static constexpr int Block = 4;
typedef float Texels __attribute__((vector_size(Block * sizeof(float))));
static constexpr Texels Columns{0, 1, 2, 3}, None{}, All{1, 1, 1, 1};

static int CountEdges(Vec2 bend) { return static_cast<int>(std::sqrt(bend.Length() / Tolerance)) + 1; }

void GlyphShape::LineTo(Vec2 point) {
    if (point == _pen) return;
    _edges.push_back({_pen, point});
    _pen = point;
}

void GlyphShape::CurveTo(Vec2 control, Vec2 point) {
    Vec2 from = _pen;
    int count = CountEdges((from - control * 2 + point) / 4);
    for (int i = 1; i < count; i++) {
        float t = static_cast<float>(i) / static_cast<float>(count), s = 1 - t;
        LineTo(from * (s * s) + control * (2 * s * t) + point * (t * t));
    }
    LineTo(point);
}

void GlyphShape::CurveTo(Vec2 control1, Vec2 control2, Vec2 point) {
    Vec2 from = _pen;
    Vec2 bend1 = from - control1 * 2 + control2, bend2 = control1 - control2 * 2 + point;
    int count = CountEdges((bend1.SqrLength() > bend2.SqrLength() ? bend1 : bend2) * 0.75f);
    for (int i = 1; i < count; i++) {
        float t = static_cast<float>(i) / static_cast<float>(count), s = 1 - t;
        LineTo(from * (s * s * s) + control1 * (3 * s * s * t) + control2 * (3 * s * t * t) +
               point * (t * t * t));
    }
    LineTo(point);
}

void GlyphShape::AddBox(Vec2 min, Vec2 max, bool isHole) {
    Vec2 second{min.x, max.y}, fourth{max.x, min.y};
    if (isHole) std::swap(second, fourth);
    MoveTo(min);
    for (Vec2 corner : {second, max, fourth, min}) LineTo(corner);
}

void GlyphShape::Draw(GlyphPicture& picture) const {
    constexpr int reach = GlyphPicture::Reach;
    picture = {};
    if (_edges.empty()) return;
    Vec2 min = _edges[0].from, max = min;
    for (const Edge& edge : _edges) {
        min = Min(min, edge.to);
        max = Max(max, edge.to);
    }
    auto floor = [](float v) { return static_cast<int>(std::floor(v)); };
    picture.left = floor(min.x) - reach;
    picture.bottom = floor(min.y) - reach;
    picture.width = floor(max.x) + 1 + reach - picture.left;
    picture.height = floor(max.y) + 1 + reach - picture.bottom;

    // For each texel's middle: the squared distance to the nearest edge, and how often the outline goes around it. At
    // first, the latter only holds the difference from the texel to the left.
    int stride = picture.width / Block + 1;
    std::vector<Texels> squares(size_t(stride) * picture.height, All * (reach * reach));
    std::vector<int> winding(size_t(picture.width) * picture.height);
    Vec2 origin{static_cast<float>(picture.left) + 0.5f, static_cast<float>(picture.bottom) + 0.5f};
    for (const Edge& edge : _edges) {
        Vec2 from = edge.from - origin, along = edge.to - edge.from;
        float inverse = 1 / along.SqrLength();
        float low = std::min(from.y, from.y + along.y), high = std::max(from.y, from.y + along.y);
        float left = std::min(from.x, from.x + along.x), right = std::max(from.x, from.x + along.x);
        int firstBlock = std::max(floor(left) - reach, 0) / Block;
        int lastBlock = std::min(floor(right) + reach + 1, picture.width - 1) / Block;
        int lastRow = std::min(floor(high) + reach + 1, picture.height - 1);
        for (int y = std::max(floor(low) - reach, 0); y <= lastRow; y++) {
            float dy = static_cast<float>(y) - from.y;
            if (dy + from.y >= low && dy + from.y < high) {
                float crossing = from.x + along.x * dy / along.y;
                winding[size_t(y) * picture.width + floor(crossing) + 1] += along.y > 0 ? 1 : -1;
            }
            for (int block = firstBlock; block <= lastBlock; block++) {
                Texels& nearest = squares[size_t(y) * stride + block];
                Texels dx = Columns + (static_cast<float>(block * Block) - from.x);
                Texels t = (dx * along.x + dy * along.y) * inverse;
                t = t > None ? t : None;
                t = t < All ? t : All;
                Texels sideX = dx - t * along.x, sideY = dy - t * along.y;
                Texels square = sideX * sideX + sideY * sideY;
                nearest = square < nearest ? square : nearest;
            }
        }
    }

    picture.texels.resize(size_t(picture.width) * picture.height);
    for (int y = 0, i = 0; y < picture.height; y++)
        for (int x = 0, turns = 0; x < picture.width; x++, i++) {
            turns += winding[i];
            float square = squares[size_t(y) * stride + x / Block][x % Block];
            float distance = std::sqrt(square) / (turns ? 2 * reach : -2 * reach);
            picture.texels[i] = static_cast<uint8_t>((distance + 0.5f) * 255 + 0.5f);
        }
}
