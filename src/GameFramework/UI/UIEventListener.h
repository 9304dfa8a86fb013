#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include <any>

namespace GameFramework {

// Tells others what fingers, the mouse and keys do on its object, beside whatever else is there:
//     UIEventListener::Of(*_map).onLongPress.Add(this, &Map::PutMark);
// What has a class of its own implements the handlers of engine/ui/Pointer.h.
class UIEventListener : public Component,
                        public PressHandler,
                        public DragHandler,
                        public DropHandler,
                        public HoverHandler,
                        public ScrollHandler,
                        public FocusHandler {
    COMPONENT(UIEventListener, Component)
public:
    static constexpr float PRESS_TIME = 0.5f; // seconds

    // The one of the object, added if need be.
    static UIEventListener& Of(Object& object, bool needclicksound = true);

    // For all clicks that are heard here, unless a listener wants none.
    static inline Static<std::function<void()>> unifiedSoundClick;
    bool UseUnifiedClickSound = true;

    using PointerCallback = Event<const PointerEvent&>;
    PointerCallback onDown, onUp, onClick, onEnter, onExit;
    PointerCallback onPress;     // in each frame while a finger is down
    PointerCallback onLongPress; // instead of onPress, when the finger stays; once
    // Without listeners to these, lists and others around the object get the finger and the wheel.
    PointerCallback onBeginDrag, onDrag, onEndDrag, onDrop;
    Event<Vec2> onScroll;
    // Beside a control: a gamepad or the keyboard reaches it, stays there for a frame, uses and leaves it.
    Event<> onSelect, onUpdateSelect, onSubmit, onDeselect;
    Event<> onDestroy;

    std::any parameter; // for whoever listens

protected:
    void OnFrame() override;
    void OnDisable() override { enterdown = isSelected = false; }
    void OnDestroy() override { onDestroy(); }

    void OnPress(const PointerEvent& event) override;
    void OnRelease(const PointerEvent& event) override;
    void OnClick(const PointerEvent& event) override;
    void OnPointerEnter(const PointerEvent& event) override { onEnter(event); }
    void OnPointerExit(const PointerEvent& event) override;

    bool TakesDrags() const override;
    void OnDragBegin(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override { onDrag(event); }
    void OnDragEnd(const PointerEvent& event) override { onEndDrag(event); }
    bool TakesDrops() const override { return onDrop.HasListeners(); }
    void OnDrop(const PointerEvent& event) override { onDrop(event); }
    bool TakesScrolling() const override { return onScroll.HasListeners(); }
    void OnScroll(Vec2 notches) override { onScroll(notches); }

    void OnFocus(bool focused) override;
    void OnKeyUse() override { onSubmit(); }

private:
    bool enterdown = false;    // a finger is, and has not gone anywhere
    bool clickHasDrag = false; // since it came down
    bool isSelected = false;
    double downTime = 0;
    PointerEvent pointerDownEventData;
};

} // namespace GameFramework
