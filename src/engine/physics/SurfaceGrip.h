#pragma once
#include "engine/data/Record.h"

// How a surface rubs and bounces. Between two surfaces, the friction lies between their two values, and is 0 if one of
// them is 0. The larger bounciness of the two is used. A body has the grip of its first collider.
struct SurfaceGrip {
    RECORD(SurfaceGrip)
    float friction = 0.6f;
    float bounciness = 0; // the share of an impact's speed that remains
    bool operator==(const SurfaceGrip&) const = default;
};
