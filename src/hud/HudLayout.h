#pragma once
#include "engine/math/Rect.h"
#include "engine/scene/Component.h"

class HudPlace;

// Finds a place for everything that has a HudPlace: the nearest one to its home where nothing else lies. What finds none
// isn't seen until there is room again.
class HudLayout : public Component {
    COMPONENT(HudLayout, Component)
public:
    static constexpr int LateOrder = 200; // marks are where they want to be

protected:
    void OnLateFrame() override;

private:
    void Place(HudPlace& part);
    bool IsFree(const Rect& area) const;
    Vec2 NearestFree(Vec2 wanted, Vec2 before, Vec2 size, const Rect& room, Vec2 effort) const;

    std::vector<Rect> _taken; // in pixels, with a gap around
};
