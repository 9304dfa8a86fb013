#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

class Graphic;

// Plays the button's sounds, and lights up and enlarges one of its graphics, when the button is focused or pressed.
class UIButton : public Component, public HoverHandler, public FocusHandler {
    COMPONENT(UIButton, Component)
public:
    Color SelectedColor;

    void Hover();
    void UnHover();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnPointerEnter(const PointerEvent&) override;
    void OnPointerExit(const PointerEvent&) override { UnHover(); }
    void OnFocus(bool focused) override { focused ? Hover() : UnHover(); }
    void OnKeyUse() override;

private:
    void Focus(const Object* control) const;

    bool _selectOnShow = false, _selectOnPointerEnter = true;
    Ref<Graphic> _effectOnGraphic;
    Ref<Object> _selectOnSubmit;
};
