#pragma once
#include "engine/graphics/LineRenderer.h"

class Bait;
class FishingRod;
class ParticleSystem;

// Draws the line from the rod's tip: the slacker the line, the deeper it hangs. A float swims on the surface where the
// line goes under water, until something bites.
class FishingLine : public LineRenderer {
    COMPONENT(FishingLine, LineRenderer)
public:
    static constexpr int LateOrder = 45; // after a figure's arms have drawn the rod into their reach

    void TieTo(const FishingRod& rod);

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    void Show(Vec3 tip, const Bait& bait);
    void PlaceFloat(Vec3 tip, const Bait& bait);

    Ref<const FishingRod> _rod;
    Ref<Object> _float;
    Ref<ParticleSystem> _ripples;
};
