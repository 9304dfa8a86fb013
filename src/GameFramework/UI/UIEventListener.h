#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include <any>

namespace GameFramework {

// Tells other objects what fingers, the mouse and keys do on this one. Other components here work as before:
//     UIEventListener::Of(*_map).onLongPress.Add(this, &Map::PutMark);
// A class of its own should implement the handlers of engine/ui/Pointer.h instead.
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

    // Returns the object's listener; adds one if there is none.
    static UIEventListener& Of(Object& object, bool needclicksound = true);

    // The sound of every click on a listener that has UseUnifiedClickSound.
    static inline Static<std::function<void()>> unifiedSoundClick;
    bool UseUnifiedClickSound = true;

    using PointerCallback = Event<const PointerEvent&>;
    PointerCallback onDown, onUp, onClick, onEnter, onExit;
    PointerCallback onPress;     // in each frame while a finger is down
    PointerCallback onLongPress; // once, after PRESS_TIME; then onPress stops
    // Unless somebody listens to these, drags and the wheel go to lists and others around the object.
    PointerCallback onBeginDrag, onDrag, onEndDrag, onDrop;
    Event<Vec2> onScroll;
    // For a control on the same object: a gamepad or the keyboard has reached it, is on it in this frame, has used it,
    // has left it.
    Event<> onSelect, onUpdateSelect, onSubmit, onDeselect;
    Event<> onDestroy;

    std::any parameter; // any value for the listeners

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
    bool enterdown = false;    // a finger is down and has stayed on the object
    bool clickHasDrag = false; // the finger has dragged since it came down
    bool isSelected = false;
    double downTime = 0;
    PointerEvent pointerDownEventData;
};

} // namespace GameFramework
