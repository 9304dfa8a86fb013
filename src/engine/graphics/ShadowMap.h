#pragma once
// For the sources of this folder only.

#include "engine/graphics/DrawList.h"
#include "engine/graphics/FrameBlock.h"

// What the sun doesn't reach, as one or two maps around the viewer of which the nearer one is finer.
class ShadowMap {
public:
    static constexpr int MaxMaps = 2;

    // Chooses what the maps cover, and tells the shaders.
    void Place(const View& viewer, float fovSlope, Quat sun, FrameBlock& block);
    int Count() const { return _count; }
    DrawList& List(int map) { return _lists[map]; }
    void AddBlocks(FrameBlocks& blocks, FrameBlock block);
    void Draw(const FrameBlocks& blocks);
    GLuint Texture() const { return _texture.Id(); }

private:
    int _count = 0, _size = 0;
    int _width = 0, _height = 0; // of the texture
    bool _isSoft = false;
    DrawList _lists[MaxMaps];
    int _blocks[MaxMaps] = {};
    GpuObject _texture{GpuObject::Texture}, _frame{GpuObject::Framebuffer};
};
