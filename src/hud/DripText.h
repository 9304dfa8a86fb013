#pragma once
#include "engine/scene/Component.h"

class Label;
class TextLayout;

// Lets the letters of a text bob like floats on the water. Those of rare variants shimmer as well.
class DripText : public Component {
    COMPONENT(DripText, Component)
public:
    void SetDrip(bool to) { _isDrip = to; }

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void Bob(TextLayout& layout) const;

    Ref<Label> _dripText;
    float _hoverSpeed = 3, _hoverOffset = 0.005f, _hoverScale = 1.5f;
    float _dripSpeed = 1, _dripOffset = 0.0025f;
    bool _isDrip = false;
};
