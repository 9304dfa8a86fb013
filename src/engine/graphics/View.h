#pragma once
#include "engine/math/Bounds.h"
#include "engine/math/Rect.h"

// Where a picture is taken from. Everything is drawn relative to `position`, so that it is as exact far from the origin
// as near it.
struct View {
    Vec3 position;
    Vec3 viewer;        // who it is drawn for; elsewhere when it's a map of shadows
    float speck = 0.6f; // pixels; what is smaller isn't drawn
    float blur = 2.2f;  // pixels; how far surfaces may be off where it saves work, which is a rough guess
    Quat rotation;
    Mat4 toClip; // of what is given relative to `position`

    View() = default;
    // `height` in pixels.
    View(Vec3 position, Quat rotation, const Mat4& projection, int height);
    // Pixels from the lower left corner, as screens are laid out.
    static View OfPixels(int width, int height);

    bool IsShadowMap() const { return viewer != position; }
    // Whether a ball in the world covers more than a speck of the picture.
    bool Sees(Vec3 center, float radius) const;
    // The pixels around such a ball, with some room for a line.
    Rect Area(Vec3 center, float radius, int width, int height) const;
    // The size of something there that covers one pixel; of something at the near side of a ball.
    float PixelAt(Vec3 place, float radius = 0) const;

private:
    struct Plane {
        Vec3 inward;
        float distance = 0;
    } _planes[6];
    float _pixel = 0; // how large one is, a metre away
    bool _isFlat = false;
};
