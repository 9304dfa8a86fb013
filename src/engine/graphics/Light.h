#pragma once
#include "engine/scene/Component.h"

ENUM(LightKind, Sun, Lamp)

// A sun shines everywhere along its object's forward direction; of several the last one counts. A lamp shines around
// its object.
class Light : public Component {
    COMPONENT(Light, Component)
public:
    LightKind Kind() const { return _kind; }
    Color GetColor() const { return _color; }
    void SetColor(Color color) { _color = color; }
    float Intensity() const { return _intensity; }
    void SetIntensity(float intensity) { _intensity = intensity; }
    // The distance in metres at which a lamp has lost half of its light.
    float Reach() const { return _reach; }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    LightKind _kind = LightKind::Sun;
    Color _color{1, 0.93f, 0.78f, 1};
    float _intensity = 1.6f, _reach = 4;
};
