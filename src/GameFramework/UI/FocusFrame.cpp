#include "GameFramework/UI/FocusFrame.h"
#include "engine/scene/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Picture.h"

FIELDS(FocusFrame, _frame, _margin)

static constexpr float Breath = 4; // the frame pulses: by so many units, and so fast

void FocusFrame::OnLateFrame() {
    Control* control = Control::IsFocusSteered() ? Control::Focused() : nullptr;
    Canvas* screen = control ? control->object.GetInParents<Canvas>() : nullptr;
    _frame->object.SetActive(screen && !screen->IsInWorld() && control->IsWithinReach());
    if (!_frame->object.IsActive()) return;
    auto corners = ScreenRect::Of(control->object).Corners();
    Vec3 diagonal = (corners[2] - corners[0]) * (1 / _frame->GetRect().GetCanvas()->ScaleFactor());
    float margin = _margin + Breath * static_cast<float>(std::sin(Time::Real() * Breath));
    _frame->object.SetPosition((corners[0] + corners[2]) * 0.5f);
    // Buttons that point to the left may be turned around.
    _frame->GetRect().SetSizeDelta({std::abs(diagonal.x) + margin, std::abs(diagonal.y) + margin});
}
