#pragma once
#include "engine/math/Quat.h"

class Object;

// A small island with everything that can be drawn, to look at and to measure.
class Gallery {
public:
    // In the running game; the window must be open already.
    static void Build();
    static constexpr int Views = 6;
    static void LookFrom(int view);
};
