#pragma once
#include "engine/math/Vector.h"
#include "engine/media/Image.h"

// A corner of a flat picture: particles, ribbons, texts, screens.
struct QuadVertex {
    Vec3 position;
    Vec2 uv;
    Pixel color;
};
