#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include <functional>

class Button;

ENUM(PointerEventType, Down, Up, Click, Enter, Exit)

// Hears what fingers do on its object, beside whatever else is there.
class EventTrigger : public Component, public PressHandler, public HoverHandler {
    COMPONENT(EventTrigger, Component)
public:
    struct Entry {
        PointerEventType type;
        std::function<void(const PointerEvent&)> callback;
    };
    std::vector<Entry> entries;

protected:
    void OnPress(const PointerEvent& event) override { Tell(PointerEventType::Down, event); }
    void OnRelease(const PointerEvent& event) override { Tell(PointerEventType::Up, event); }
    void OnClick(const PointerEvent& event) override { Tell(PointerEventType::Click, event); }
    void OnPointerEnter(const PointerEvent& event) override { Tell(PointerEventType::Enter, event); }
    void OnPointerExit(const PointerEvent& event) override { Tell(PointerEventType::Exit, event); }

private:
    void Tell(PointerEventType type, const PointerEvent& event) const;
};

class ButtonPointerExt {
public:
    using Callback = std::function<void(const PointerEvent&)>;
    static void AddPointerDown(Button& button, Callback callback);
    static void AddPointerUp(Button& button, Callback callback);
    static void AddEvent(Object& object, PointerEventType type, Callback callback);
};
