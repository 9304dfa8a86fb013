#include "engine/ui/ScrollView.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include <utility>

FIELDS(ScrollView, _content, _view, _vertical, _horizontal, _wheelStep)

// The share of the speed that is left a second after the finger was lifted.
static constexpr float Glide = 0.05f;
static constexpr float VisibleSpeed = 100; // units per second

Vec2 ScrollView::Overhang() const {
    const ScreenRect& view = _view ? *_view : ScreenRect::Of(object);
    Vec2 overhang = _content->Size() - view.Size();
    return {std::max(overhang.x, 0.0f), std::max(overhang.y, 0.0f)};
}

Vec2 ScrollView::Share() const {
    if (!_content) return {0, 1};
    Vec2 overhang = Overhang();
    Rect view = (_view ? *_view : ScreenRect::Of(object)).Area(), area = _content->Area();
    Vec3 local = _content->object.LocalPosition();
    Vec2 hidden = view.min - (area.min + Vec2{local.x, local.y}); // beyond the lower left corner
    return {overhang.x > 0 ? hidden.x / overhang.x : 0, overhang.y > 0 ? hidden.y / overhang.y : 1};
}

void ScrollView::SetShare(Vec2 share) {
    if (!_content) return;
    Vec2 overhang = Overhang(), now = Share();
    _velocity = {};
    if (_horizontal) share.x = Clamp01(share.x);
    _content->SetPosition(_content->Position() -
                          Vec2{_horizontal && overhang.x > 0 ? (share.x - now.x) * overhang.x : 0,
                               _vertical && overhang.y > 0 ? (Clamp01(share.y) - now.y) * overhang.y : 0});
    // Content that is smaller than the view stays in the view's upper left corner.
    Rect view = (_view ? *_view : ScreenRect::Of(object)).Area(), area = _content->Area();
    Vec3 local = _content->object.LocalPosition();
    if (overhang.y <= 0 && _vertical) local.y = view.max.y - area.max.y;
    if (overhang.x <= 0 && _horizontal) local.x = view.min.x - area.min.x;
    _content->object.SetLocalPosition(local);
}

void ScrollView::MoveBy(Vec2 units) {
    if (!_content) return;
    Vec2 overhang = Overhang(), share = Share(), velocity = _velocity;
    if (overhang.x > 0) share.x -= units.x / overhang.x;
    if (overhang.y > 0) share.y -= units.y / overhang.y;
    SetShare(share);
    _velocity = velocity;
}

bool ScrollView::Stop() { return std::exchange(_velocity, {}).Length() > VisibleSpeed; }

void ScrollView::OnDragBegin(const PointerEvent&) {
    _isDragged = true;
    _velocity = {};
}

void ScrollView::OnDrag(const PointerEvent& event) {
    auto* canvas = object.GetInParents<Canvas>();
    Vec2 units = event.delta / (canvas ? canvas->ScaleFactor() : 1);
    units = {_horizontal ? units.x : 0, _vertical ? units.y : 0}; // a swipe to the side lets nothing glide
    MoveBy(units);
    if (Time::RealDelta() > 0) _velocity = Lerp(_velocity, units / Time::RealDelta(), 0.5f);
}

void ScrollView::OnScroll(Vec2 notches) { MoveBy({notches.x * -_wheelStep, notches.y * -_wheelStep}); }

void ScrollView::ShowInMiddle(const ScreenRect& part) {
    const ScreenRect& view = _view ? *_view : ScreenRect::Of(object);
    auto corners = part.Corners();
    Vec3 middle = view.object.ToLocal((corners[0] + corners[2]) * 0.5f);
    MoveBy(view.Area().Center() - Vec2{middle.x, middle.y});
}

// The neighbours of the control that a gamepad has reached can be reached too.
void ScrollView::FollowFocus() {
    Control* control = Control::IsFocusSteered() ? Control::Focused() : nullptr;
    if (std::exchange(_followed, control) == control || !control || !_content) return;
    if (control->object.IsPartOf(_content->object)) ShowInMiddle(ScreenRect::Of(control->object));
}

void ScrollView::OnFrame() {
    FollowFocus();
    if (_isDragged) { // if the finger rests before it is lifted, the content stops
        _velocity *= 0.5f;
        return;
    }
    if (_velocity.SqrLength() < 1) return;
    Vec2 before = Share();
    MoveBy(_velocity * Time::RealDelta());
    _velocity *= Share() == before ? 0 : std::pow(Glide, Time::RealDelta()); // ends where the content ends
}
