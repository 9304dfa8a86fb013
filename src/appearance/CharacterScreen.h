#pragma once
#include "core/Appearance.h"
#include "engine/scene/Component.h"

class Button;
class CharacterVisual;
class ColorPicker;
class Picture;
class Toggle;

// Where players dress: a figure that turns, arrows for what it wears, and a palette for each part of it.
class CharacterScreen : public Component {
    COMPONENT(CharacterScreen, Component)
public:
    // ---- What its buttons do
    void SetColoringPart(ColoringPart part);
    void SetColorIndex(int to); // of the colors that this part has
    void ChangeHatIndex(int amount) { ChangeIndex(ColoringPart::Hat, amount); }
    void ChangeOutfitIndex(int amount) { ChangeIndex(ColoringPart::Outfit, amount); }
    void ChangeAccessoryIndex(int amount) { ChangeIndex(ColoringPart::Accessory, amount); }
    void RandomizeSelectedSkin();
    void ResetSelectedSkin();
    void RandomizeSkin(); // all parts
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

    Ref<Object> _stage; // with the figure; it is only there while the screen is open
    Ref<CharacterVisual> _figure;
    std::vector<Ref<Object>> _clothes; // what beans have no use for
    Ref<ColorPicker> _palette;
    std::vector<Ref<Button>> _partButtons;   // in the order of the parts
    std::vector<Ref<Picture>> _colorButtons; // each in its color
    Ref<Object> _noColorsHint;               // in their place when nothing is worn there
    Ref<Toggle> _bean;

    ColoringPart _coloringPart = ColoringPart::Skin;
    int _colorIndex = 0;
};
