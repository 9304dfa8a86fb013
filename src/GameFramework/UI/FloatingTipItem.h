#pragma once
#include "engine/scene/Component.h"

class CanvasGroup;
class Label;
class ScreenRect;

// One short message that floats up and fades.
class FloatingTipItem : public Component {
    COMPONENT(FloatingTipItem, Component)
public:
    void ShowTip(const std::string& message);
    // Moves up what it shows, so that a newer one below can be read.
    void MakeRoom(const FloatingTipItem& newer);

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    Routine Float();

    Ref<Label> tipText;
    Ref<ScreenRect> _bubble;
    float floatDuration = 0.5f, fadeDuration = 2;
    float floatDistance = 300;

    Ref<ScreenRect> rectTransform;
    Ref<CanvasGroup> canvasGroup;
    float _lift = 0; // where the bubble is on its way to
};
