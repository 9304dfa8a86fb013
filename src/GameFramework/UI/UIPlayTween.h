#pragma once
#include "GameFramework/UI/UITweener.h"
#include "engine/ui/Pointer.h"

namespace GameFramework {

// For hover, press and select, the first trigger plays forward at the beginning and back at the end. With "True", only
// the beginning counts, with "False" only the end.
ENUM(Trigger, OnClick, OnDoubleClick, OnHover, OnHoverTrue, OnHoverFalse, OnPress, OnPressTrue, OnPressFalse,
     OnSelect, OnSelectTrue, OnSelectFalse)
// IgnoreDisabledState does the same as DoNothing, because an inactive object can't play.
ENUM(EnableCondition, DoNothing, EnableThenPlay, IgnoreDisabledState)
ENUM(DisableCondition, DisableAfterReverse, DoNotDisable, DisableAfterForward)

// Plays an object's tweeners when a finger, the mouse or a gamepad does something on this object, or when Play is
// called:
//     "TweenScale": {"enabled": false, "to": 1.1, "duration": 0.2}, "UIPlayTween": {"trigger": "OnHover"}
class UIPlayTween : public Component, public PressHandler, public HoverHandler, public FocusHandler {
    COMPONENT(UIPlayTween, Component)
public:
    Ref<Object> tweenTarget; // none: this object
    int tweenGroup = 0;      // plays only the tweeners of this group
    Trigger trigger = Trigger::OnClick;
    Direction playDirection = Direction::Forward; // Reverse swaps forward and back
    bool resetOnPlay = false, resetIfDisabled = false;
    EnableCondition ifDisabledOnPlay = EnableCondition::DoNothing;
    DisableCondition disableWhenFinished = DisableCondition::DoNotDisable; // deactivates the target
    bool includeChildren = false;
    EventDelegate::List onFinished; // called when all tweeners have finished
    // If onFinished is empty, the first end calls the method `callWhenFinished` of all this object's components.
    Ref<Object> eventReceiver;
    std::string callWhenFinished;

    void Play(bool forward);
    void PlayForward() { Play(true); }
    void OnFinished(); // called by each tweener that has finished

    // For drags that enter and leave this object.
    void OnDragOver();
    void OnDragOut();

protected:
    void OnCreate() override;
    void OnDisable() override;
    void OnClick(const PointerEvent&) override;
    void OnPress(const PointerEvent&) override { React(Trigger::OnPress, true); }
    void OnRelease(const PointerEvent&) override { React(Trigger::OnPress, false); }
    void OnPointerEnter(const PointerEvent&) override { React(Trigger::OnHover, true); }
    void OnPointerExit(const PointerEvent&) override { React(Trigger::OnHover, false); }
    void OnFocus(bool focused) override { React(Trigger::OnSelect, focused); }

private:
    bool CanBeUsed() const;
    void React(Trigger what, bool begins);
    void Start(UITweener& tween, bool forward);
    bool ShouldDisable() const;

    std::vector<Ref<UITweener>> mTweens; // the tweeners that were started last
    int mActive = 0;                     // how many of them are still running
    bool mActivated = false;             // played forward by something that hasn't ended yet, like a hover
    double _clickedAt = -1;
};

} // namespace GameFramework
