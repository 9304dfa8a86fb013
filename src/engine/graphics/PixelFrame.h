#pragma once
// For the sources of this folder only.

#include "engine/graphics/Gpu.h"

// Pixels with depths that the world is drawn into, and that later passes read.
class PixelFrame {
public:
    // With several samples for each pixel, edges are smooth and everything takes longer.
    void Resize(int width, int height, bool isSampled);
    int Width() const { return _width; }
    int Height() const { return _height; }

    void DrawSolid() const;
    // After this call shaders can read the depths. If it returns true, they must also test the depths themselves.
    bool DrawSeeThrough();
    // Starts the mask: shapes that are drawn alone, in front of everything.
    void DrawMask();
    // Call this when everything has been drawn.
    void Finish();

    GLuint Color() const { return _color.Id(); }
    GLuint Depth() const { return _depth.Id(); }
    GLuint Mask() const { return _mask.Id(); }

private:
    void Resolve(GLbitfield what) const;

    int _width = 0, _height = 0;
    bool _isSampled = false;
    GpuObject _color{GpuObject::Texture}, _depth{GpuObject::Texture}, _mask{GpuObject::Texture};
    GpuObject _whole{GpuObject::Framebuffer}, _open{GpuObject::Framebuffer}, _masking{GpuObject::Framebuffer};
    GpuObject _sampledColor{GpuObject::Renderbuffer}, _sampledDepth{GpuObject::Renderbuffer},
        _sampled{GpuObject::Framebuffer};
};
