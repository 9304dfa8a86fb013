#pragma once
#include "engine/math/Rect.h"
#include "engine/scene/Component.h"

class HudPlace;

// Finds a place for everything that has a HudPlace: the free place nearest to where the part belongs. A part that finds
// no place is hidden until there is room, unless the player needs it: then it covers others, which are hidden meanwhile.
class HudLayout : public Component {
    COMPONENT(HudLayout, Component)
public:
    static constexpr int LateOrder = 200; // after the marks have moved to their things

protected:
    void OnLateFrame() override;

private:
    struct Placed {
        HudPlace* part;
        Rect area; // in pixels, with a gap around
        bool isCovered = false;
    };
    void Place(HudPlace& part);
    void Take(HudPlace& part, float gap);
    float Covered(const Rect& area) const;
    Vec2 NearestFree(const HudPlace& part, Vec2 wanted, const Rect& room, Vec2 effort) const;

    std::vector<Placed> _placed;
};
