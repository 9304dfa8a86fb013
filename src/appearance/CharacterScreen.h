#pragma once
#include "core/Appearance.h"
#include "engine/scene/Component.h"

class Button;
class CharacterVisual;
class ColorPicker;
class Picture;
class Toggle;

// The screen where players dress: a figure that turns, arrows to change the clothes, and a palette for their colors.
class CharacterScreen : public Component {
    COMPONENT(CharacterScreen, Component)
public:
    // ---- Called by the buttons
    void SetColoringPart(ColoringPart part);
    void SetColorIndex(int to); // which of the part's colors to change
    void ChangeHatIndex(int amount) { ChangeIndex(ColoringPart::Hat, amount); }
    void ChangeOutfitIndex(int amount) { ChangeIndex(ColoringPart::Outfit, amount); }
    void ChangeAccessoryIndex(int amount) { ChangeIndex(ColoringPart::Accessory, amount); }
    void RandomizeSelectedSkin();
    void ResetSelectedSkin();
    void RandomizeSkin(); // of all parts
    void ResetSkin();
    void BeanToggle(bool to);

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void ChangeIndex(ColoringPart part, int amount);
    void SetAllColors(Vec3 (*choose)());
    void Show(const Appearance& look);

    Ref<Object> _stage; // holds the figure; only active while the screen is open
    Ref<CharacterVisual> _figure;
    std::vector<Ref<Object>> _clothes; // controls for clothes, hidden for beans
    Ref<ColorPicker> _palette;
    std::vector<Ref<Button>> _partButtons;   // in the order of ColoringPart
    std::vector<Ref<Picture>> _colorButtons; // each shows its color
    Ref<Object> _noColorsHint;               // shown when the part has no colors
    Ref<Toggle> _bean;

    ColoringPart _coloringPart = ColoringPart::Skin;
    int _colorIndex = 0;
};
