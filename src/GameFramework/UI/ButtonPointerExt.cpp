#include "GameFramework/UI/ButtonPointerExt.h"
#include "engine/ui/Control.h"

FIELDS(EventTrigger)

void EventTrigger::Tell(PointerEventType type, const PointerEvent& event) const {
    for (const Entry& entry : std::vector(entries)) // they may add others
        if (entry.type == type) entry.callback(event);
}

void ButtonPointerExt::AddPointerDown(Button& button, Callback callback) {
    AddEvent(button.object, PointerEventType::Down, std::move(callback));
}

void ButtonPointerExt::AddPointerUp(Button& button, Callback callback) {
    AddEvent(button.object, PointerEventType::Up, std::move(callback));
}

void ButtonPointerExt::AddEvent(Object& object, PointerEventType type, Callback callback) {
    auto* trigger = object.Get<EventTrigger>();
    if (!trigger) trigger = object.Add<EventTrigger>();
    trigger->entries.push_back({type, std::move(callback)});
}
