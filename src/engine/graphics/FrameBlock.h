#pragma once
// For the sources of this folder only.

#include "engine/graphics/Gpu.h"
#include "engine/math/Matrix.h"

// The values that all shaders know about the picture being drawn, in the same order as in Shaders/Frame.glsl. Colors
// are linear.
struct FrameBlock {
    static constexpr int MaxLamps = 8;

    Mat4 toClip;
    Vec4 viewer; // position; w: seconds of game time
    Vec4 pixels; // width and height; nearest and farthest distance
    Vec4 toSun;
    Vec4 sunColor;
    Vec4 skylight, groundlight;
    Vec4 air; // w: density
    Vec4 sky[3];
    Vec4 sea;          // the color of deep water; w: its height, or far below everything
    Vec4 clouds;       // how much of the sky; where the wind has carried them
    Mat4 toShadow;     // to a place in the far shadow map
    Vec4 farToNear[2]; // from there into the near one: times the first, plus the second
    // How far to look in front of surfaces, near and far; size of a texel; part of the texture of each map.
    Vec4 shadow;
    Vec4 lamps[MaxLamps * 2]; // place and 1 / reach, color
    Vec4 lampCount;
};

// Blocks for all passes of a picture, sent at once.
class FrameBlocks {
public:
    void Clear() { _blocks.clear(); }
    int Add(const FrameBlock& block);
    void Upload();
    void Use(int number) const;

private:
    static constexpr size_t Alignment = 256; // that every device takes
    struct alignas(Alignment) Aligned {
        FrameBlock block;
    };
    std::vector<Aligned> _blocks;
    GpuObject _buffer{GpuObject::Buffer};
};
