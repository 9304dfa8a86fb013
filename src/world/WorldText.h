#pragma once
#include "engine/scene/Component.h"

class Label;

// A text in the world that always faces the player.
class WorldText : public Component {
    COMPONENT(WorldText, Component)
public:
    // Shows a text at this place for a moment; `size` is the height of the letters in metres.
    static void Show(const std::string& text, float size, Vec3 place);

    void SetText(const std::string& text, float size);

    // The text pops up, rises, and is destroyed.
    void FloatAndRemoveAnimation();
    // The same, but quicker and a little tilted. Not used yet.
    void DamageAnimation();
    // The text grows or shrinks, and isn't destroyed. Not used yet.
    void ScaleAnimation(bool scaleIn);

protected:
    void OnLateFrame() override { FaceCamera(); }

private:
    void FaceCamera();
    void Vanish();

    Ref<Label> _text;
    float _upMultiplier = 1, _hoverTime = 3, _scaleTime = 0.1f;
    float _damageScaleTime = 0.15f, _damageUpMultiplier = 0.25f, _damageRandomRot = 30;
    float _inOutMultiplier = 0.1f; // share of _hoverTime in which the text appears, and vanishes
    float _rotOffset = 0;
};
