#pragma once
// For the sources of this folder only.

#include "engine/graphics/DrawList.h"
#include "engine/graphics/FrameBlock.h"
#include "engine/graphics/Horizon.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/PixelFrame.h"
#include "engine/graphics/ShadowMap.h"

class Camera;
class Hills;
class Light;
class Renderer;

// Draws what the cameras of the running game see.
class WorldPainter {
public:
    static WorldPainter& Get();

    // Everything in the window.
    void DrawWindow();
    // Into the camera's own texture.
    void DrawTarget(Camera& camera);

    bool drawsOnRequest = false; // see DrawOnlyForScreenshots

    // All that are enabled.
    std::vector<Renderer*> renderers;
    std::vector<Camera*> cameras;
    std::vector<Light*> lights;
    std::vector<Hills*> hills;

private:
    struct Candidate {
        Renderer* renderer;
        Vec3 center;
        float radius, top;
        bool isOutlined;
    };

    void Paint(const Camera& camera, PixelFrame& frame);
    View LookAround(const Camera& camera, const PixelFrame& frame);
    bool FillLists(const Camera& camera, const View& view, FrameBlock& block);
    void Gather(const Camera& camera);
    FrameBlock DescribeFrame(const Camera& camera, const View& view, const PixelFrame& frame) const;
    void AddLamps(const View& view, FrameBlock& block);
    const Light* SunOf(const Camera& camera) const;
    void DrawOcclusion();
    void DrawSky(bool isAboveSea);
    void DrawOutlines(PixelFrame& frame, const View& view);
    void Finish(const PixelFrame& frame, Material& post);
    void FinishWindow();
    // In ScreenLayer.cpp: what is in front of the world.
    void FillScreens(int width, int height);
    void DrawScreens(int width, int height);

    std::vector<Candidate> _candidates; // that the present camera may see
    DrawList _list, _outlined, _screens;
    ShadowMap _shadows;
    Horizon _horizon;
    FrameBlocks _blocks;
    PixelFrame _window, _target;
};
