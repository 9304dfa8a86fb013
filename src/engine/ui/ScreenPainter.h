#pragma once
#include "engine/graphics/Renderer.h"

class Canvas;
class ScreenMesh;

// Hands the meshes of screens to the graphics module.
class ScreenPainter {
public:
    // Those in front of everything, from the back to the front.
    static void DrawAll(DrawList& list);
    static void Draw(DrawList& list, const ScreenMesh& mesh, const Mat4& pose, bool isClipped);
};

// Draws a screen that stands in the world. Canvases add it themselves.
class ScreenRenderer : public Renderer {
    COMPONENT(ScreenRenderer, Renderer)
protected:
    Bounds GetBounds() const override;
    bool IsInWorldSpace() const override { return true; } // what it shows changes while it stands still
    void Draw(DrawList& list) override;
};
