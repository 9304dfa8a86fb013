#pragma once
#include "core/Appearance.h"
#include "engine/ui/Control.h"

class ScreenRect;
class Texture;

// The palette of the character screen. The figure tries on what the mouse or a finger points at, and a click chooses it.
// With a gamepad the first press begins, the stick goes from color to color, and the next press chooses.
class ColorPicker : public Control {
    COMPONENT(ColorPicker, Control)
public:
    // What it colors.
    void SetChannel(ColoringPart part, int slot);
    // The chosen color has changed elsewhere.
    void UpdateSelectedPicker();
    // Goes back to the chosen color. False when no gamepad was choosing another one.
    static bool CancelPicking();

protected:
    void OnCreate() override;
    void OnDisable() override;
    void OnLateFrame() override;
    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;
    void OnClick(const PointerEvent& event) override;
    void OnFocus(bool focused) override;
    void OnKeyUse() override;
    bool OnSteer(Vec2 direction) override;
    void OnUse() override;

private:
    void PointAt(Vec2 pixel);
    void Preview(Vec3 color);
    void StopPreview();

    Ref<ScreenRect> _hoverPicker, _selectPicker; // marks on the palette

    std::shared_ptr<Texture> _palette;
    ColoringPart _part = ColoringPart::Skin;
    int _slot = 0;
    Vec3 _uv; // what is pointed at
    bool _isHovering = false, _controllerPicking = false;
};
