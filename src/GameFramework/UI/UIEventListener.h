#pragma once
#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

namespace GameFramework {

// Tells others what fingers do on its object, beside whatever else is there:
//     UIEventListener::Of(*_map).onLongPress.Add(this, &Map::PutMark);
// What has a class of its own implements the handlers of engine/ui/Pointer.h, and what is dragged has to.
class UIEventListener : public Component, public PressHandler, public HoverHandler {
    COMPONENT(UIEventListener, Component)
public:
    static constexpr float PRESS_TIME = 0.5f; // seconds

    static UIEventListener& Of(Object& object); // added if need be

    using PointerCallback = Event<const PointerEvent&>;
    PointerCallback onDown, onUp, onClick, onEnter, onExit;
    PointerCallback onPress;     // in each frame while a finger is down
    PointerCallback onLongPress; // instead of that, when it stays; once

protected:
    void OnFrame() override;
    void OnDisable() override { enterdown = false; }
    void OnPress(const PointerEvent& event) override;
    void OnRelease(const PointerEvent& event) override;
    void OnClick(const PointerEvent& event) override { onClick(event); }
    void OnPointerEnter(const PointerEvent& event) override { onEnter(event); }
    void OnPointerExit(const PointerEvent& event) override;

private:
    bool enterdown = false; // a finger is
    double downTime = 0;
    PointerEvent pointerDownEventData;
};

} // namespace GameFramework
