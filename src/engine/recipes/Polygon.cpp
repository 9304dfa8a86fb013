/*
 * Splits a simple outline into triangles by ear clipping. Area gives twice the signed area of a
 * triangle, and Triangulate uses its sign both to learn which way the outline turns and to test
 * whether points lie inside. An outline with fewer than three points gives an empty list.
 */
#include "engine/recipes/Polygon.h"
#include <algorithm>
#include <numeric>

static float Area(Vec2 a, Vec2 b, Vec2 c) {
    Vec2 u = b - a, v = c - a;
    return u.x * v.y - u.y * v.x;
}

// Cuts off one corner after the other, each time the one that gives the roundest triangle.
std::vector<std::array<uint32_t, 3>> Triangulate(const std::vector<Vec2>& outline) {
    std::vector<std::array<uint32_t, 3>> triangles;
    std::vector<uint32_t> rest(outline.size());
    std::iota(rest.begin(), rest.end(), 0u);
    float whole = 0;
    // Parts that lie outside a hollow outline count negative, so the sum has the right sign for
    // these too.
    for (size_t i = 2; i < outline.size(); i++) whole += Area(outline[0], outline[i - 1], outline[i]);
    float side = whole < 0 ? -1.0f : 1.0f;

    while (rest.size() > 2) {
        size_t count = rest.size(), best = 0;
        float bestScore = -1;
        for (size_t i = 0; i < count; i++) {
            Vec2 a = outline[rest[(i + count - 1) % count]], b = outline[rest[i]],
                 c = outline[rest[(i + 1) % count]];
            float area = Area(a, b, c) * side;
            if (area <= 0) continue;
            // Corners are compared by place and not by index, so a point that occurs twice doesn't
            // block its own ear.
            bool isEar = std::none_of(rest.begin(), rest.end(), [&](uint32_t other) {
                Vec2 p = outline[other];
                return p != a && p != b && p != c && Area(a, b, p) * side >= 0 && Area(b, c, p) * side >= 0 &&
                       Area(c, a, p) * side >= 0;
            });
            // Measures roundness regardless of size: an equilateral triangle scores 0.87, a sliver
            // almost 0.
            float longest = std::max({(b - a).SqrLength(), (c - b).SqrLength(), (a - c).SqrLength()});
            if (isEar && area / longest > bestScore) {
                best = i;
                bestScore = area / longest;
            }
        }
        if (bestScore >= 0)
            triangles.push_back({rest[(best + count - 1) % count], rest[best], rest[(best + 1) % count]});
        // One corner goes in each round even if none fits, so the loop always ends.
        rest.erase(rest.begin() + static_cast<std::ptrdiff_t>(best)); // a corner that is flat gives no triangle
    }
    return triangles;
}
