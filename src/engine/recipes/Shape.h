#pragma once
#include "engine/math/Vector.h"
#include <cstdint>
#include <vector>

struct PartRecipe;

// Triangles that share their points.
struct Shape {
    struct Triangle {
        uint32_t a, b, c;
    };
    std::vector<Vec3> points;
    std::vector<Triangle> triangles;

    Vec3 Normal(const Triangle& t) const { // as long as twice the triangle's area
        return Cross(points[t.b] - points[t.a], points[t.c] - points[t.a]);
    }
};

// The form that a recipe describes, empty when it names none. Fronts always look outwards.
Shape MakeShape(const PartRecipe& recipe);
