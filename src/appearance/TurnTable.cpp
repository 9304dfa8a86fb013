#include "appearance/TurnTable.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "engine/ui/Canvas.h"

FIELDS(TurnTable, _turned, _degreesPerScreen, _sway, _swaySeconds)

void TurnTable::OnFrame() {
    float sway = static_cast<float>(std::sin(Time::Now() / _swaySeconds * 2 * Pi)) * _sway;
    _turned->SetLocalRotation(Quat::Euler(0, _angle + sway, 0));
}

void TurnTable::OnDrag(const PointerEvent& event) {
    _angle -= event.delta.x / Canvas::ScreenSize().y * _degreesPerScreen;
}
