#pragma once
#include "engine/scene/Component.h"

// Lets its object spring up whenever it appears.
class PopIn : public Component {
    COMPONENT(PopIn, Component)
protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    float _from = 0.8f, _seconds = 0.2f;
};
