#include "player/SwimStroke.h"
#include "engine/math/Math.h"

FIELDS(SwimStroke, Stretched, DrawnIn, Width)

Vec3 SwimStroke::At(float time) const {
    float angle = time * 2 * Pi;
    Vec3 place = Lerp(Stretched, DrawnIn, (1 - std::cos(angle)) / 2);
    return place + Vec3::Right * (std::max(std::sin(angle), 0.0f) * Width);
}
