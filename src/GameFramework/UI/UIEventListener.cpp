/*
 * Turns the handler calls of one object into events that others can listen to. A press stores its
 * time and data; while it lasts, OnFrame reports it, until a long press, a release, a drag or
 * leaving the object ends it. A drag also keeps the click of the same press from being reported.
 */
#include "GameFramework/UI/UIEventListener.h"
#include "GameFramework/UI/UiTools.h"
#include "engine/scene/Time.h"

namespace GameFramework {

FIELDS(UIEventListener, UseUnifiedClickSound)

UIEventListener& UIEventListener::Of(Object& object, bool needclicksound) {
    auto& listener = *UiTools::AddMissingComponent<UIEventListener>(object);
    listener.UseUnifiedClickSound = needclicksound;
    return listener;
}

void UIEventListener::OnFrame() {
    if (isSelected) onUpdateSelect();
    if (!enterdown) return;
    // Pressed at 10.0 s, onPress runs at 10.4 and onLongPress at 10.6; without listeners for
    // onLongPress, onPress just goes on.
    if (onLongPress.HasListeners() && Time::Real() - downTime > PRESS_TIME) {
        enterdown = false;
        onLongPress(pointerDownEventData);
    } else {
        onPress(pointerDownEventData);
    }
}

void UIEventListener::OnPress(const PointerEvent& event) {
    enterdown = true;
    clickHasDrag = false;
    downTime = Time::Real();
    // Kept because OnFrame has no event of its own: its listeners get the data of the first touch.
    pointerDownEventData = event;
    onDown(event);
}

void UIEventListener::OnRelease(const PointerEvent& event) {
    enterdown = false;
    onUp(event);
}

void UIEventListener::OnClick(const PointerEvent& event) {
    if (clickHasDrag) return;
    onClick(event);
    // Calling an empty std::function would throw.
    if (UseUnifiedClickSound && *unifiedSoundClick) unifiedSoundClick();
}

void UIEventListener::OnPointerExit(const PointerEvent& event) {
    enterdown = false;
    onExit(event);
}

bool UIEventListener::TakesDrags() const {
    return onBeginDrag.HasListeners() || onDrag.HasListeners() || onEndDrag.HasListeners();
}

void UIEventListener::OnDragBegin(const PointerEvent& event) {
    enterdown = false;
    clickHasDrag = true;
    onBeginDrag(event);
}

void UIEventListener::OnFocus(bool focused) {
    isSelected = focused;
    focused ? onSelect() : onDeselect();
}

} // namespace GameFramework
