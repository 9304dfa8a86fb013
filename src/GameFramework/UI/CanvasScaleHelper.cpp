/*
 * Decides once, at the start: a 4:3 screen (1.33) gets 0 and a 16:9 screen (1.78) gets 1.
 */
#include "GameFramework/UI/CanvasScaleHelper.h"
#include "engine/ui/Canvas.h"

FIELDS(CanvasScaleHelper)

static constexpr float WideScreen = 1.61f; // width by height

void CanvasScaleHelper::OnStart() {
    Vec2 screen = Canvas::ScreenSize();
    auto* canvas = Get<Canvas>();
    if (canvas) canvas->SetReference(canvas->Reference(), screen.x / screen.y < WideScreen ? 0 : 1);
}
