#pragma once
#include "GameFramework/UI/UITweener.h"
#include "engine/ui/Pointer.h"

namespace GameFramework {

// Of what begins and ends the first one plays forward when it begins and back when it ends, the others at one of both.
ENUM(Trigger, OnClick, OnDoubleClick, OnHover, OnHoverTrue, OnHoverFalse, OnPress, OnPressTrue, OnPressFalse,
     OnSelect, OnSelectTrue, OnSelectFalse)
// IgnoreDisabledState is another name for DoNothing: what is inactive can't play.
ENUM(EnableCondition, DoNothing, EnableThenPlay, IgnoreDisabledState)
ENUM(DisableCondition, DisableAfterReverse, DoNotDisable, DisableAfterForward)

// Plays the tweeners of an object when a finger, the mouse or a gamepad does something here, or when it is told to:
//     "TweenScale": {"enabled": false, "to": 1.1, "duration": 0.2}, "UIPlayTween": {"trigger": "OnHover"}
class UIPlayTween : public Component, public PressHandler, public HoverHandler, public FocusHandler {
    COMPONENT(UIPlayTween, Component)
public:
    Ref<Object> tweenTarget; // none: this one
    int tweenGroup = 0;      // only those of it
    Trigger trigger = Trigger::OnClick;
    Direction playDirection = Direction::Forward; // Reverse: all the other way round
    bool resetOnPlay = false, resetIfDisabled = false;
    EnableCondition ifDisabledOnPlay = EnableCondition::DoNothing;
    DisableCondition disableWhenFinished = DisableCondition::DoNotDisable; // deactivates the target
    bool includeChildren = false;
    EventDelegate::List onFinished; // when all that it has started have finished
    // Without entries there, the next end is told to all components of an object that have a method of that name.
    Ref<Object> eventReceiver;
    std::string callWhenFinished;

    void Play(bool forward);
    void PlayForward() { Play(true); }
    void OnFinished(); // one of the tweeners has

    // For whoever drags something across this.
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

    std::vector<Ref<UITweener>> mTweens; // of the last play
    int mActive = 0;                     // of them that have not finished
    bool mActivated = false;             // what has begun keeps them forward
    double _clickedAt = -1;
};

} // namespace GameFramework
