#pragma once
// For the sources of this folder only.

#include "engine/graphics/DrawList.h"
#include "engine/graphics/FrameBlock.h"

// Depths seen from the sun, in one or two maps around the viewer. The nearer map is finer.
class ShadowMap {
public:
    static constexpr int MaxMaps = 2;

    // Places the maps around the viewer and fills in what the shaders know of them.
    void Place(const View& viewer, float fovSlope, Quat sun, FrameBlock& block);
    // Visits the lists of the maps that are drawn in this frame.
    template<class Visit> void ForEachList(Visit visit) {
        for (int i = 0; i < _count; i++)
            if (!_maps[i].isKept) visit(_maps[i].list);
    }
    void AddBlocks(FrameBlocks& blocks, FrameBlock block);
    void Draw(const FrameBlocks& blocks);

    GLuint Texture() const { return _texture.Id(); }

private:
    struct Map {
        View view;
        DrawList list;
        int block = 0;
        double drawn = 0; // when
        bool isKept = false;
    };
    void MakeTexture();
    bool IsFresh(int number) const;

    Map _maps[MaxMaps];
    int _count = 0, _size = 0;
    int _width = 0, _height = 0; // of the texture
    GpuObject _texture{GpuObject::Texture}, _frame{GpuObject::Framebuffer};
};
