#include "engine/graphics/Horizon.h"
#include "engine/graphics/Hills.h"
#include "engine/math/Math.h"

static constexpr float FirstStep = 4, StepGrowth = 1.08f; // metres from the viewer; from step to step
static constexpr float NeverHigher = -1e6f;
// The drawn ground may be a little lower: by metres, and by a share of the distance, since far ground is coarse.
static constexpr float Margin = 0.3f, FarMargin = 0.004f;

void Horizon::LookAround(Vec3 viewer, const std::vector<Hills*>& hills) {
    _viewer = viewer;
    _hills = hills.empty() ? nullptr : &hills;
    _isMeasured.reset();
    for (const Hills* hill : hills)
        if (hill->Height(viewer.x, viewer.z) > viewer.y) _hills = nullptr; // the viewer is in the ground
}

void Horizon::Measure(int ray) const {
    _isMeasured.set(static_cast<size_t>(ray));
    float angle = static_cast<float>(ray) * 2 * Pi / Rays, x = std::cos(angle), z = std::sin(angle);
    float distance = FirstStep, steepest = NeverHigher;
    for (float& step : _rays[ray]) {
        for (const Hills* hill : *_hills) {
            float height = hill->Height(_viewer.x + x * distance, _viewer.z + z * distance) - Margin;
            steepest = std::max(steepest, (height - _viewer.y) / distance - FarMargin);
        }
        step = steepest;
        distance *= StepGrowth;
    }
}

bool Horizon::Hides(Vec3 center, float radius, float top) const {
    if (!_hills) return false;
    static const float stepsPerGrowth = 1 / std::log(StepGrowth);
    Vec2 way{center.x - _viewer.x, center.z - _viewer.z};
    float distance = way.Length(), near = distance - radius;
    if (near < FirstStep) return false;
    int step = std::min(ToInt(std::log(near / FirstStep) * stepsPerGrowth), Steps - 1);
    float height = top - _viewer.y, steep = height / (height > 0 ? near : distance + radius);
    float angle = std::atan2(way.y, way.x), half = std::asin(radius / distance);
    int first = ToInt(std::floor((angle - half) * Rays / (2 * Pi))),
        last = ToInt(std::ceil((angle + half) * Rays / (2 * Pi)));
    for (int i = first; i <= last; i++) {
        int ray = (i + Rays) % Rays;
        if (!_isMeasured[static_cast<size_t>(ray)]) Measure(ray);
        if (_rays[ray][step] <= steep) return false;
    }
    return true;
}
