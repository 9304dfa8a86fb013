#pragma once
#include "engine/scene/Component.h"

class CanvasGroup;
class Label;
class Picture;

// A bar for health and the like. When it falls, a second, pale bar follows slowly. The icon shakes when little is left.
class VitalBar : public Component {
    COMPONENT(VitalBar, Component)
public:
    void SetPercent(float percent); // 0..1
    void SetText(const std::string& text);
    // Fades in or out.
    void SetVisible(bool visible);

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    Ref<Picture> _fill, _lag, _icon;
    Ref<Label> _text;
    Ref<CanvasGroup> _group;
    Color _alarmColor;
    // From the first value down, the alarm is at its strongest; above the second there is none.
    Vec2 _alarmRange{0.1f, 0.5f};

    float _percent = 0, _alarm = 0;
    float _lagFrom = 0, _lagSeconds = 0; // seconds since the bar fell last
    bool _isVisible = false;
};
