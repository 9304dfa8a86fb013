#include "frontend/touch/MobileJoystick.h"
#include "engine/input/RawInput.h"
#include "engine/math/Math.h"
#include "engine/ui/ScreenRect.h"
#include "frontend/touch/MobileInputBridge.h"

FIELDS(MobileJoystick, LocalInputOnly, _visual, _handle, _radius)

void MobileJoystick::OnCreate() { _rest = _visual->Position(); }

static Vec2 HeldKeys() {
    auto held = [](Key key, Key other) {
        return RawInput::IsHeld(key) || RawInput::IsHeld(other) ? 1.0f : 0.0f;
    };
    return {held("d", "rightArrow") - held("a", "leftArrow"), held("w", "upArrow") - held("s", "downArrow")};
}

void MobileJoystick::OnFrame() {
    if (!_finger) Move(HeldKeys());
}

void MobileJoystick::OnPress(const PointerEvent& event) {
    Vec2 place;
    if (_finger || !ScreenRect::Of(object).ToLocal(event.position, place)) return;
    _finger = event.finger;
    Rect area = ScreenRect::Of(object).Area();
    Vec2 margin = _visual->Size() / 2; // the ring stays inside
    _visual->object.SetLocalPosition({std::clamp(place.x, area.min.x + margin.x, area.max.x - margin.x),
                                      std::clamp(place.y, area.min.y + margin.y, area.max.y - margin.y), 0});
    Follow(event.position);
}

void MobileJoystick::OnDrag(const PointerEvent& event) {
    if (event.finger == _finger) Follow(event.position);
}

void MobileJoystick::OnRelease(const PointerEvent& event) {
    if (event.finger == _finger) LetGo();
}

void MobileJoystick::OnDisable() { LetGo(); }

void MobileJoystick::Follow(Vec2 pixel) {
    Vec2 place;
    if (_visual->ToLocal(pixel, place)) Move(place / _radius);
}

void MobileJoystick::LetGo() {
    _finger.reset();
    _visual->SetPosition(_rest);
    Move({});
}

void MobileJoystick::Move(Vec2 direction) {
    if (direction.SqrLength() > 1) direction = direction.Normalized();
    if (direction == _value) return;
    _value = direction;
    _handle->SetPosition(direction * _radius);
    if (!LocalInputOnly && MobileInputBridge::Instance) MobileInputBridge::Instance->SetMove(direction);
}
