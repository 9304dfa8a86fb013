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
    _placed.clear();
    for (HudPlace* part : HudPlace::All())
        if (part->IsSeen()) Place(*part);
    for (const Placed& placed : _placed) placed.part->MakeWay(placed.isCovered);
}

void HudLayout::Place(HudPlace& part) {
    float unit = ScreenRect::Of(part.object).GetCanvas()->ScaleFactor();
    Vec2 size = part.Area().Size(), screen = Canvas::ScreenSize(), edge = Vec2{1, 1} * (GapAtEdges * unit);
    if (part.Home() == HudHome::Mark) {
        part.MoveTo(NearestFree(part, part.WantedCorner(), {edge, screen - edge}, AnyWay));
    } else if (part.Home() != HudHome::Fixed && part.Home() != HudHome::World) {
        auto [anchor, offset] = StartOf(part.Home());
        Vec2 wanted = screen * anchor + offset * unit - size * anchor;
        auto [left, right] = AsideOf(part.Home());
        float top = part.Home() == HudHome::Hands ? screen.y / 2 : screen.y - edge.y; // never before a face
        Rect room{{wanted.x - left * unit, edge.y}, {wanted.x + size.x + right * unit, top}};
        part.MoveTo(NearestFree(part, wanted, room, AlongColumn));
    }
    Take(part, GapOfParts * unit);
}

// The area that two rectangles have in common, if it is more than an inaccuracy.
static float Common(const Rect& one, const Rect& other) {
    static constexpr float Touch = 0.1f; // pixels
    Vec2 size = Min(one.max, other.max) - Max(one.min, other.min);
    return size.x > Touch && size.y > Touch ? size.x * size.y : 0;
}

void HudLayout::Take(HudPlace& part, float gap) {
    Rect area = part.Area();
    if (part.IsNeeded())
        for (Placed& other : _placed) other.isCovered |= Common(area, other.area) > 0;
    _placed.push_back({&part, {area.min - Vec2{gap, gap}, area.max + Vec2{gap, gap}}});
}

float HudLayout::Covered(const Rect& area) const {
    float covered = 0;
    for (const Placed& other : _placed) covered += Common(area, other.area);
    return covered;
}

// The nearest free place always touches another part, or lies straight above, below or beside the wanted place. Places
// near the part's last place count as nearer, so that the part doesn't jump between two places. If there is
// none, a part that the player needs goes where it covers little of others.
Vec2 HudLayout::NearestFree(const HudPlace& part, Vec2 wanted, const Rect& room, Vec2 effort) const {
    static constexpr float Near = 40, Loyalty = 0.7f; // pixels; share of the way
    static constexpr float BehindAllFree = 10000;     // pixels
    Vec2 size = part.Area().Size(), before = part.LastCorner(), last = room.max - size;
    if (last.x < room.min.x || last.y < room.min.y) return OutOfSight;
    wanted = {std::clamp(wanted.x, room.min.x, last.x), std::clamp(wanted.y, room.min.y, last.y)};
    Vec2 nearest = OutOfSight;
    float least = std::numeric_limits<float>::infinity();
    auto tryRow = [&](float x, float y) {
        float way = std::abs(x - wanted.x) * effort.x + std::abs(y - wanted.y) * effort.y;
        if (Distance({x, y}, before) < Near) way *= Loyalty;
        if (way >= least || y < room.min.y || y > last.y) return;
        if (float covered = Covered({{x, y}, Vec2{x, y} + size}); covered > 0) {
            way += BehindAllFree + covered / size.y;
            if (!part.IsNeeded() || way >= least) return;
        }
        least = way;
        nearest = {x, y};
    };
    auto tryColumn = [&](float x) {
        if (std::abs(x - wanted.x) * effort.x * Loyalty >= least || x < room.min.x || x > last.x) return;
        tryRow(x, wanted.y);
        for (const Placed& other : _placed) {
            tryRow(x, other.area.min.y - size.y);
            tryRow(x, other.area.max.y);
        }
    };
    tryColumn(wanted.x);
    for (const Placed& other : _placed) {
        tryColumn(other.area.min.x - size.x);
        tryColumn(other.area.max.x);
    }
    return nearest;
}
