#include "hud/HudPlace.h"
#include "core/GameInfo.h"
#include "engine/graphics/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include <algorithm>

FIELDS(HudPlace, _home, _order, _isNeeded)

void HudPlace::OnEnable() {
    auto isBefore = [](const HudPlace* a, const HudPlace* b) {
        return std::tie(a->_home, a->_order) < std::tie(b->_home, b->_order);
    };
    _all->insert(std::upper_bound(_all->begin(), _all->end(), this, isBefore), this);
}

void HudPlace::OnDisable() { std::erase(*_all, this); }

bool HudPlace::IsSeen() const {
    Vec2 size = ScreenRect::Of(object).Size();
    auto isOn = [](const Object* child) { return child->IsSwitchedOn(); };
    return size.x > 0 && size.y > 0 && CanvasGroup::LetsSee(object) &&
           (object.Get<Graphic>() || std::ranges::any_of(object.Children(), isOn));
}

// Empty if a corner is behind the camera.
static Rect AreaInView(const std::array<Vec3, 4>& corners) {
    const Camera* camera = *GameInfo::CurCamera;
    Rect area{Vec2{1, 1} * std::numeric_limits<float>::max(),
              Vec2{1, 1} * std::numeric_limits<float>::lowest()};
    for (Vec3 corner : corners) {
        Vec3 pixel = camera ? camera->ToScreen(corner) : Vec3();
        if (pixel.z <= 0) return {};
        area = {{std::min(area.min.x, pixel.x), std::min(area.min.y, pixel.y)},
                {std::max(area.max.x, pixel.x), std::max(area.max.y, pixel.y)}};
    }
    return area;
}

Rect HudPlace::Area() const {
    const ScreenRect& rect = ScreenRect::Of(object);
    if (rect.GetCanvas()->IsInWorld()) return AreaInView(rect.Corners());
    if (_home == HudHome::Fixed) {
        auto corners = rect.Corners();
        return {{corners[0].x, corners[0].y}, {corners[2].x, corners[2].y}};
    }
    float unit = rect.GetCanvas()->ScaleFactor();
    Vec3 place = object.Position();
    Rect area = rect.Area();
    return {Vec2{place.x, place.y} + area.min * unit, Vec2{place.x, place.y} + area.max * unit};
}

// The owner of a mark either places it once, or moves it in each frame.
Vec2 HudPlace::WantedCorner() {
    if (object.Position() != _placed) _wanted = object.Position();
    return CornerAt(_wanted);
}

Vec2 HudPlace::CornerAt(Vec3 place) const {
    Vec3 way = place - object.Position();
    return Area().min + Vec2{way.x, way.y};
}

void HudPlace::MoveTo(Vec2 corner) {
    Vec2 way = corner - Area().min;
    if (way != Vec2()) object.SetPosition(object.Position() + Vec3{way.x, way.y, 0});
    _placed = object.Position();
}

void HudPlace::MakeWay(bool hides) {
    auto* group = object.Get<CanvasGroup>();
    if (!group && hides) group = object.Add<CanvasGroup>();
    if (group) group->SetAside(hides);
}
