#pragma once
#include "engine/graphics/LineRenderer.h"

class Bait;
class ParticleSystem;

// Draws the line from the rod's tip: the slacker the line, the deeper it hangs. A float swims on the surface where the
// line goes under water, until something bites.
class FishingLine : public LineRenderer {
    COMPONENT(FishingLine, LineRenderer)
public:
    void Show(Vec3 tip, const Bait& bait); // called in each frame

protected:
    void OnCreate() override;

private:
    void PlaceFloat(Vec3 tip, const Bait& bait);

    Ref<Object> _float;
    Ref<ParticleSystem> _ripples;
};
