#pragma once
#include "engine/ui/ScreenMesh.h"
#include "engine/ui/ScreenRect.h"

class RectMask;

// Something on a screen that can be seen or touched.
class Graphic : public Component {
    COMPONENT(Graphic, Component)
public:
    Color GetColor() const { return _color; }
    void SetColor(Color color);
    // The color is multiplied by the tint, by which controls show their state.
    Color GetTint() const { return _tint; }
    void SetTint(Color tint);
    // Whether the graphic keeps fingers from graphics behind it.
    bool TakesPointer() const { return _takesPointer; }
    void SetTakesPointer(bool takes) { _takesPointer = takes; }
    void SetMaterial(Material* material);

    // False if its color, or a group around it, makes the graphic fully transparent.
    bool IsVisible() const { return _alpha > 0 && _color.a > 0; }

    // Call this when the look has changed.
    void Redraw() { _isStale = true; }

    ScreenRect& GetRect() const;
    // Whether a pixel lies in the upright rectangle around the graphic. Only for screens that aren't in the world.
    bool IsNear(Vec2 pixel) const;

protected:
    // Adds quads in the space of the object's rectangle.
    virtual void Draw(ScreenMesh& mesh) = 0;
    Color DrawnColor() const { return _color * _tint; }

    void OnEnable() override;
    void OnDisable() override;

    Material* _material = nullptr;

private:
    friend class Canvas;
    bool Update(); // returns true if it has changed or moved since the last call

    Color _color, _tint;
    bool _takesPointer = true;

    mutable Ref<ScreenRect> _rect;
    ScreenMesh _mesh;
    const RectMask* _mask = nullptr;
    float _alpha = 1;
    uint32_t _poseVersion = 0, _sizeVersion = 0;
    struct Surroundings {
        Rect area;
        uint32_t pose = 0, size = 0;
    };
    mutable Surroundings _around;
    bool _isStale = true, _isMoved = true;
};

// An invisible area that takes fingers.
class TouchArea : public Graphic {
    COMPONENT(TouchArea, Graphic)
protected:
    void Draw(ScreenMesh&) override {}
};
