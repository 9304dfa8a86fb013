#pragma once
#include "engine/math/Vector.h"

struct Image;

// The colors for skin and clothes: two palettes of 32 x 32 cells. An Appearance stores a color as its place on the
// palette: x and y from 0 to 1, and z = 1.
class Dyes {
public:
    enum Palette { Clothes, Skin };
    static constexpr int Cells = 32; // in each direction

    // Returns the color of the dye, or `own` if no dye is chosen.
    static Color Choose(Palette palette, Vec3 dye, Color own);
    static Vec3 Nearest(Vec2 place); // the color at a place on the palette
    static Vec3 Random();            // one of the brighter colors
    static Image Paint(Palette palette);
};
