#pragma once
#include "engine/core/Event.h"
#include "engine/scene/Methods.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"

ENUM(ControlState, Normal, Hovered, Pressed, Focused, Disabled)

// Something on a screen that can be used: shows by its color whether it is pointed at, pressed or switched off, and
// can be reached with a gamepad's stick.
class Control : public Component, public PressHandler, public HoverHandler, public FocusHandler {
    COMPONENT(Control, Component)
public:
    bool IsInteractable() const;
    void SetInteractable(bool interactable);
    Graphic* Target() const { return _target; }
    void SetTarget(Graphic* graphic);
    // What comes on top of the target's color; white for no change.
    void SetTints(Color hovered, Color pressed, Color disabled);

    // The control that the gamepad, or the keyboard, acts on.
    static Control* Focused();
    static void Focus(Control* control);
    bool HasFocus() const { return Focused() == this; }
    // A gamepad or keys have moved it, no finger: whoever plays must see where it is.
    static bool IsFocusSteered();

    ControlState State() const;
    // By finger, keys or gamepad; before it does what it is for.
    Event<> OnUsed;
    // What the state depends on has changed.
    void Refresh(bool atOnce = false);

protected:
    virtual void OnUse() {}
    // Lets a stick's movement change the control instead of the focus: true when it has used it.
    virtual bool OnSteer(Vec2) { return false; }

    void OnEnable() override;
    void OnDisable() override;
    void OnPress(const PointerEvent&) override;
    void OnRelease(const PointerEvent&) override;
    void OnClick(const PointerEvent&) override;
    void OnPointerEnter(const PointerEvent&) override;
    void OnPointerExit(const PointerEvent&) override;
    void OnKeyUse() override { Use(); }

private:
    friend class FocusKeys;
    void Use();
    Routine Fade(Color from, Color to);

    bool _interactable = true, _takesFocus = true;
    Ref<Graphic> _target; // none: the graphic on the same object
    Color _hoveredTint{0.95f, 0.95f, 0.95f, 1}, _pressedTint{0.78f, 0.78f, 0.78f, 1},
        _disabledTint{0.78f, 0.78f, 0.78f, 0.5f};
    Routine _fade;
    bool _isHovered = false, _isPressed = false;
};

class Button : public Control {
    COMPONENT(Button, Control)
public:
    Event<> OnClicked;
    std::vector<MethodCall> _onClick; // the same, written in data files

    void Click();

protected:
    void OnUse() override { Click(); }
};

class Toggle : public Control {
    COMPONENT(Toggle, Control)
public:
    bool IsOn() const { return _isOn; }
    void SetOn(bool on);         // tells the listeners when it changes
    void SetOnSilently(bool on); // doesn't

    Event<bool> OnChanged;

protected:
    void OnCreate() override { SetOnSilently(_isOn); }
    void OnUse() override { SetOn(!_isOn); }

private:
    bool _isOn = false;
    Ref<Object> _mark; // shows while it is on
    std::vector<MethodCall> _onChange;
};

class Slider : public Control, public DragHandler {
    COMPONENT(Slider, Control)
public:
    float Value() const { return _value; }
    void SetValue(float value); // tells the listeners when it changes
    void SetValueSilently(float value);
    void SetRange(float min, float max);

    Event<float> OnChanged;

protected:
    void OnCreate() override { SetValueSilently(_value); }
    void OnPress(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override { Follow(event); }
    bool OnSteer(Vec2 direction) override;

private:
    void Follow(const PointerEvent& event);

    float _min = 0, _max = 1, _value = 0;
    bool _whole = false, _vertical = false;
    Ref<ScreenRect> _fill, _handle;
    std::vector<MethodCall> _onChange;
};
