#pragma once
#include "engine/graphics/LineRenderer.h"

class Bait;
class ParticleSystem;

// The line as it is seen from the tip of a rod on: in a bow, the deeper the slacker it is. A float rides on the water where
// the line goes under, until something bites.
class FishingLine : public LineRenderer {
    COMPONENT(FishingLine, LineRenderer)
public:
    void Show(Vec3 tip, const Bait& bait); // in this frame

protected:
    void OnCreate() override;

private:
    void PlaceFloat(Vec3 tip, const Bait& bait);

    Ref<Object> _float;
    Ref<ParticleSystem> _ripples;
};
