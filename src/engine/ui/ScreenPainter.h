#pragma once
#include "engine/graphics/Renderer.h"

class ScreenMesh;

// Passes the meshes of screens to the graphics module.
class ScreenPainter {
public:
    // Draws the screens that lie in front of the world, from the back to the front.
    static void DrawAll(DrawList& list);
    static void Draw(DrawList& list, const ScreenMesh& mesh, const Mat4& pose, bool isClipped);
};

// Draws a screen that is in the world. A Canvas adds its ScreenRenderer itself.
class ScreenRenderer : public Renderer {
    COMPONENT(ScreenRenderer, Renderer)
protected:
    Bounds GetBounds() const override;
    bool IsInWorldSpace() const override { return true; } // its mesh can change while the object stands still
    void Draw(DrawList& list) override;
};
