#pragma once
#include "engine/scene/Component.h"

class Label;

// A text among the things of the world that always faces the player.
class WorldText : public Component {
    COMPONENT(WorldText, Component)
public:
    // Says something there for a moment; the size is that of the letters, in metres.
    static void Show(const std::string& text, float size, Vec3 place);

    void SetText(const std::string& text, float size);

    // Springs up, rises and vanishes for good.
    void FloatAndRemoveAnimation();
    // The same in a moment, a little tilted.
    void DamageAnimation();
    // Appears or disappears, and stays.
    void ScaleAnimation(bool scaleIn);

protected:
    void OnLateFrame() override { FaceCamera(); }

private:
    void FaceCamera();
    void Vanish();

    Ref<Label> _text;
    float _upMultiplier = 1, _hoverTime = 3, _scaleTime = 0.1f;
    float _damageScaleTime = 0.15f, _damageUpMultiplier = 0.25f, _damageRandomRot = 30;
    float _inOutMultiplier = 0.1f; // how much of the time it takes to come and to go
    float _rotOffset = 0;
};
