#pragma once
#include "engine/math/Bounds.h"
#include "engine/math/Rect.h"

class Horizon;

// The viewpoint of a picture. Everything is drawn relative to `position`, so that pictures are exact even far away from
// the origin.
struct View {
    Vec3 position;
    Vec3 viewer;                      // where the player's camera is; differs from `position` in a shadow map
    float speck = 0.6f;               // pixels; smaller things aren't drawn
    float blur = 2.8f;                // pixels; how far surfaces of coarse models may be off their place
    float lowest = -1e9f;             // metres; deeper things aren't drawn, because the sea hides them
    bool isCarried = false;           // see Camera::SetCarried
    const Horizon* horizon = nullptr; // what hills hide; none in shadow maps
    Quat rotation;
    Mat4 toClip; // of what is given relative to `position`

    View() = default;
    // `height` in pixels.
    View(Vec3 position, Quat rotation, const Mat4& projection, int height);
    // Pixels from the lower left corner, as screens are laid out.
    static View OfPixels(int width, int height);

    bool IsShadowMap() const { return viewer != position; }
    // Whether a ball in the world covers more than a speck of the picture, and no hill hides it. Hills hide more if it
    // is known that the thing in the ball ends at the height `top`.
    bool Sees(Vec3 center, float radius) const { return Sees(center, radius, center.y + radius); }
    bool Sees(Vec3 center, float radius, float top) const;
    // The pixels around such a ball, with some room for a line.
    Rect Area(Vec3 center, float radius, int width, int height) const;
    // Metres that one pixel covers at that place, or at the near side of a ball around it.
    float PixelAt(Vec3 place, float radius = 0) const;

private:
    struct Plane {
        Vec3 inward;
        float distance = 0;
    } _planes[6];
    float _pixel = 0; // metres that a pixel covers one metre away
    bool _isFlat = false;
};
