#pragma once
#include "engine/ui/ScreenMesh.h"
#include "engine/ui/ScreenRect.h"

class Graphic;
class RectMask;

// A screen: everything below its object that draws, in the order of the hierarchy. One inside another is drawn along
// with the outer one, or with an order of its own.
// On a screen that isn't in the world, an object's position is its pixel from the lower left corner of the window.
class Canvas : public Component {
    COMPONENT(Canvas, Component)
public:
    // Stands among the other things, in metres, instead of in front of everything.
    bool IsInWorld() const { return Top()._inWorld; }

    // Canvases with a higher order lie in front. One inside another needs `overrides` to have its own.
    int Order() const { return _order; }
    void SetOrder(int order, bool overrides = true);

    // Pixels per unit. The size that a screen was made for is fitted to the window: 0 by its width, 1 by its height,
    // between them in equal ratios.
    float ScaleFactor() const { return Top()._scaleFactor; }
    void SetReference(Vec2 size, float match);

    Canvas* Outer() const;     // the one around this one
    const Canvas& Top() const; // the outermost

    // The line of sight through a pixel; false when nothing is looked at.
    bool PixelRay(Vec2 pixel, Vec3& from, Vec3& direction) const;

    // What is below has come, gone or changed its order.
    void Reorder();

    // All active ones that are drawn on their own, from the back to the front.
    static const std::vector<Canvas*>& Sorted();
    // The window, or what stands in for it, in pixels.
    static void SetScreenSize(Vec2 pixels);
    static Vec2 ScreenSize();

    // From the back to the front.
    const std::vector<Graphic*>& Graphics();
    // What to draw, in pixels or metres. Rebuilt only where something changed.
    const ScreenMesh& Mesh();
    uint32_t MeshVersion() const { return _meshVersion; }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnReorder() override;

private:
    bool IsDrawnAlone() const { return _overridesOrder || !Outer(); }
    Canvas& DrawnWith(); // this one, or the one around it that draws it
    void Fit();
    void Collect(Object& object, float alpha, const RectMask* mask);

    bool _inWorld = false, _overridesOrder = false;
    int _order = 0;
    Vec2 _reference; // none: units are pixels
    float _match = 0.5f;

    float _scaleFactor = 1;
    bool _isOrderStale = true;
    bool _isMeshStale = true; // also when nothing is left to be drawn
    std::vector<Graphic*> _graphics;
    std::vector<RectMask*> _masks;
    ScreenMesh _mesh;
    uint32_t _meshVersion = 0;
};

// Fades everything below it, or takes its touches away. What has faded out completely gets none either.
class CanvasGroup : public Component {
    COMPONENT(CanvasGroup, Component)
public:
    float Alpha() const { return _alpha; }
    void SetAlpha(float alpha);
    void SetInteractable(bool interactable);
    void SetTakesPointer(bool takes) { _takesPointer = takes; }

    // All groups above an object taken together.
    static bool AllowsInteraction(const Object& object);
    static bool AllowsPointer(const Object& object);

protected:
    void OnEnable() override { SetAlpha(_alpha); }
    void OnDisable() override { SetAlpha(_alpha); }

private:
    friend class Canvas;
    float _alpha = 1;
    bool _interactable = true, _takesPointer = true, _ignoresParents = false;
};

// Hides what is below it in the hierarchy and lies outside of its rectangle.
class RectMask : public Component {
    COMPONENT(RectMask, Component)
public:
    bool LetsSee(Vec2 pixel) const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Canvas;
    Rect Area() const;
    // What this mask and those around it leave, as an upright rectangle.
    Rect Clip(const Mat4& toCanvas) const;
    bool Update(); // true when it changed since the last call

    Vec4 _margins; // left, bottom, right, top: a border of the rectangle that is hidden too
    const RectMask* _outer = nullptr;
    uint32_t _sizeVersion = 0;
};
