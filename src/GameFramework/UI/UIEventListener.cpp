#include "GameFramework/UI/UIEventListener.h"
#include "GameFramework/UI/UiTools.h"
#include "engine/scene/Time.h"

namespace GameFramework {

FIELDS(UIEventListener)

UIEventListener& UIEventListener::Of(Object& object) {
    return *UiTools::AddMissingComponent<UIEventListener>(object);
}

void UIEventListener::OnPress(const PointerEvent& event) {
    enterdown = true;
    downTime = Time::Real();
    pointerDownEventData = event;
    onDown(event);
}

void UIEventListener::OnRelease(const PointerEvent& event) {
    enterdown = false;
    onUp(event);
}

void UIEventListener::OnPointerExit(const PointerEvent& event) {
    enterdown = false;
    onExit(event);
}

void UIEventListener::OnFrame() {
    if (!enterdown) return;
    if (onLongPress.HasListeners() && Time::Real() - downTime > PRESS_TIME) {
        enterdown = false;
        onLongPress(pointerDownEventData);
    } else {
        onPress(pointerDownEventData);
    }
}

} // namespace GameFramework
