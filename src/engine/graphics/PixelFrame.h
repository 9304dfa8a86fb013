#pragma once
// For the sources of this folder only.

#include "engine/graphics/Gpu.h"

// Pixels with depths to draw the world into, and from which later passes read.
class PixelFrame {
public:
    void Resize(int width, int height, bool isSampled);
    int Width() const { return _width; }
    int Height() const { return _height; }

    void DrawInto() const;
    // What has been drawn so far can be read as textures then, while drawing goes on.
    void KeepDepth();
    void KeepColor();
    // A picture of shapes that stand in front of the kept depths.
    void DrawIntoMask();
    GLuint Mask() const { return _mask.Id(); }
    GLuint Color() const { return _color.Id(); }
    GLuint Depth() const { return _keptDepth.Id(); }

private:
    int _width = 0, _height = 0;
    bool _isSampled = false;
    GpuObject _frame{GpuObject::Framebuffer}, _color{GpuObject::Texture}, _depth{GpuObject::Renderbuffer};
    GpuObject _kept{GpuObject::Framebuffer}, _keptDepth{GpuObject::Texture};
    GpuObject _samples{GpuObject::Renderbuffer};
    GpuObject _masking{GpuObject::Framebuffer}, _mask{GpuObject::Texture};
};
