#pragma once
#include "core/Appearance.h"
#include "engine/ui/Control.h"

class ScreenRect;
class Texture;

// The palette of the character screen. The figure shows the color under the mouse or finger; a click chooses it. With a
// gamepad, the first press starts choosing, the stick moves from color to color, and the next press chooses.
class ColorPicker : public Control {
    COMPONENT(ColorPicker, Control)
public:
    // Sets which color of which part is chosen here.
    void SetChannel(ColoringPart part, int slot);
    // Call this after the chosen color was changed elsewhere.
    void UpdateSelectedPicker();
    // Stops choosing with the gamepad and keeps the old color. Returns false if no gamepad was choosing.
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

    Ref<ScreenRect> _hoverPicker, _selectPicker; // marks for the color in view and the chosen one

    std::array<std::shared_ptr<Texture>, 2> _palettes; // by Dyes::Palette
    ColoringPart _part = ColoringPart::Skin;
    int _slot = 0;
    Vec3 _uv; // the color in view
    bool _isHovering = false, _controllerPicking = false;
};
