#include "hud/HudLayout.h"
#include "engine/math/Math.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "hud/HudPlace.h"

FIELDS(HudLayout)

static constexpr float GapOfParts = 10, GapAtEdges = 16; // units
static constexpr Vec2 OutOfSight{-10000, -10000};
static constexpr Vec2 AnyWay{1, 1}, AlongColumn{4, 1}; // how much a pixel sideways and one up or down count

// Where a column begins, in shares of the screen and units from there.
struct ColumnStart {
    Vec2 anchor, offset;
};

static ColumnStart StartOf(HudHome column) {
    switch (column) {
    case HudHome::UpperLeft:
        return {{0, 1}, {28, -24}};
    case HudHome::BesideUpperLeft:
        return {{0, 1}, {444, -148}};
    case HudHome::UpperRight:
        return {{1, 1}, {-24, -24}};
    case HudHome::Hands:
        return {{0.5f, 0}, {0, 24}};
    default:
        return {{0.5f, 1}, {0, -24}};
    }
}

// How many units the parts of a column may go to the left and right, to pass a button or a higher part.
static std::pair<float, float> AsideOf(HudHome column) {
    switch (column) {
    case HudHome::UpperLeft:
        return {1, 140};
    case HudHome::BesideUpperLeft:
        return {140, 140};
    case HudHome::UpperRight:
        return {400, 1};
    default:
        return {1, 1};
    }
}

void HudLayout::OnLateFrame() {
    Layout::Update(); // parts that have changed get their size
    _taken.clear();
    for (HudPlace* part : HudPlace::All())
        if (part->IsSeen()) Place(*part);
}

void HudLayout::Place(HudPlace& part) {
    float unit = ScreenRect::Of(part.object).GetCanvas()->ScaleFactor();
    Vec2 size = part.Area().Size(), screen = Canvas::ScreenSize(), edge = Vec2{1, 1} * (GapAtEdges * unit);
    Vec2 before = part.LastCorner();
    if (part.Home() == HudHome::Mark) {
        part.MoveTo(NearestFree(part.WantedCorner(), before, size, {edge, screen - edge}, AnyWay));
    } else if (part.Home() != HudHome::Fixed && part.Home() != HudHome::World) {
        auto [anchor, offset] = StartOf(part.Home());
        Vec2 wanted = screen * anchor + offset * unit - size * anchor;
        auto [left, right] = AsideOf(part.Home());
        Rect room{{wanted.x - left * unit, edge.y}, {wanted.x + size.x + right * unit, screen.y - edge.y}};
        part.MoveTo(NearestFree(wanted, before, size, room, AlongColumn));
    }
    Vec2 gap = Vec2{1, 1} * (GapOfParts * unit);
    Rect area = part.Area();
    _taken.push_back({area.min - gap, area.max + gap});
}

bool HudLayout::IsFree(const Rect& area) const {
    static constexpr float Touch = 0.1f; // pixels
    for (const Rect& other : _taken)
        if (area.min.x < other.max.x - Touch && area.max.x > other.min.x + Touch &&
            area.min.y < other.max.y - Touch && area.max.y > other.min.y + Touch)
            return false;
    return true;
}

// The nearest free place always touches another part, or lies straight above, below or beside the wanted place. Places
// near the part's last place count as nearer, so that the part doesn't jump between two places.
Vec2 HudLayout::NearestFree(Vec2 wanted, Vec2 before, Vec2 size, const Rect& room, Vec2 effort) const {
    static constexpr float Near = 40, Loyalty = 0.7f; // pixels; share of the way
    Vec2 last = room.max - size;
    if (last.x < room.min.x || last.y < room.min.y) return OutOfSight;
    wanted = {std::clamp(wanted.x, room.min.x, last.x), std::clamp(wanted.y, room.min.y, last.y)};
    Vec2 nearest = OutOfSight;
    float least = std::numeric_limits<float>::infinity();
    auto tryRow = [&](float x, float y) {
        float way = std::abs(x - wanted.x) * effort.x + std::abs(y - wanted.y) * effort.y;
        if (Distance({x, y}, before) < Near) way *= Loyalty;
        if (way >= least || y < room.min.y || y > last.y || !IsFree({{x, y}, Vec2{x, y} + size})) return;
        least = way;
        nearest = {x, y};
    };
    auto tryColumn = [&](float x) {
        if (std::abs(x - wanted.x) * effort.x * Loyalty >= least || x < room.min.x || x > last.x) return;
        tryRow(x, wanted.y);
        for (const Rect& other : _taken) {
            tryRow(x, other.min.y - size.y);
            tryRow(x, other.max.y);
        }
    };
    tryColumn(wanted.x);
    for (const Rect& other : _taken) {
        tryColumn(other.min.x - size.x);
        tryColumn(other.max.x);
    }
    return nearest;
}
