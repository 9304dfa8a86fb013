#pragma once
#include "engine/math/Rect.h"
#include "engine/scene/Component.h"

class HudPlace;

// Finds a place for everything that has a HudPlace: the free place nearest to where the part belongs. A part that finds
// no place is hidden until there is room.
class HudLayout : public Component {
    COMPONENT(HudLayout, Component)
public:
    static constexpr int LateOrder = 200; // after the marks have moved to their things

protected:
    void OnLateFrame() override;

private:
    void Place(HudPlace& part);
    bool IsFree(const Rect& area) const;
    Vec2 NearestFree(Vec2 wanted, Vec2 before, Vec2 size, const Rect& room, Vec2 effort) const;

    std::vector<Rect> _taken; // in pixels, with a gap around
};
