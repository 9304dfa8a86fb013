#pragma once
#include "engine/scene/Component.h"

class Label;

// A line of a kill score: types itself, and shrinks away when it is done.
class BonusScoreRow : public Component {
    COMPONENT(BonusScoreRow, Component)
public:
    Routine Type(std::string description);
    void SetScore(const std::string& text);
    void HideAnimation();

private:
    Ref<Label> _scoreText, _descriptionText;
    float _letterDelay = 0.01f;
    float _typedScale = 1.1f, _typedScaleTime = 0.25f, _scaleOutTime = 0.25f;
};
