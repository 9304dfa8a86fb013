#pragma once
#include "engine/math/Vector.h"

struct Image;

// The colors that skin and clothes can have: a picture of 32 x 32 cells. An appearance names one by its place there, x and
// y from 0 to 1, with z = 1.
class Dyes {
public:
    static constexpr int Cells = 32; // in each direction

    // That of the dye, or the other one when none is chosen.
    static Color Choose(Vec3 dye, Color own);
    static Vec3 Nearest(Vec2 place); // to a place there
    static Vec3 Random();            // one of the cleaner ones
    static Image Paint();
};
