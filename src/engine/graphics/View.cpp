#include "engine/graphics/View.h"
#include "engine/graphics/Horizon.h"

View::View(Vec3 position, Quat rotation, const Mat4& projection, int height)
    : position(position), viewer(position), rotation(rotation),
      toClip(projection * Mat4::View(Vec3::Zero, rotation)),
      _pixel(2 / projection.m[1][1] / static_cast<float>(height)), _isFlat(projection.m[2][3] == 0) {
    for (int i = 0; i < 6; i++) {
        // Clip space ends where a coordinate equals w or -w.
        float sign = i % 2 == 0 ? 1.0f : -1.0f;
        auto part = [&](int column) { return toClip.m[column][3] + sign * toClip.m[column][i / 2]; };
        Vec3 inward{part(0), part(1), part(2)};
        float length = inward.Length();
        _planes[i] = {inward / length, part(3) / length};
    }
}

View View::OfPixels(int width, int height) {
    View view;
    view.toClip.m[0][0] = 2 / static_cast<float>(width);
    view.toClip.m[1][1] = 2 / static_cast<float>(height);
    view.toClip.m[3][0] = view.toClip.m[3][1] = -1;
    return view;
}

bool View::Sees(Vec3 center, float radius, float top) const {
    if (center.y + radius < lowest) return false;
    Vec3 seen = center - position;
    for (const Plane& plane : _planes)
        if (Dot(plane.inward, seen) + plane.distance < -radius) return false;
    if (radius <= speck * PixelAt(center)) return false;
    return !horizon || !horizon->Hides(center, radius, top);
}

float View::PixelAt(Vec3 place, float radius) const {
    return _isFlat ? _pixel : _pixel * std::max(Distance(place, position) - radius, 0.0f);
}

Rect View::Area(Vec3 center, float radius, int width, int height) const {
    static constexpr float Room = 6; // pixels
    Vec2 size{static_cast<float>(width), static_cast<float>(height)};
    Vec4 at = toClip.Project(center - position);
    if (at.w < radius) return {{}, size}; // the viewer is inside the ball
    Vec2 middle{(at.x / at.w + 1) * size.x / 2, (at.y / at.w + 1) * size.y / 2};
    float reach = radius / PixelAt(center) * 1.2f + Room;
    return {{std::max(middle.x - reach, 0.0f), std::max(middle.y - reach, 0.0f)},
            {std::min(middle.x + reach, size.x), std::min(middle.y + reach, size.y)}};
}
