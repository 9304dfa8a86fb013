#pragma once
#include "engine/core/World.h"
#include "engine/math/Rect.h"
#include "engine/scene/Component.h"

// Fixed: keeps its place. World: a sign in the world, which only marks make room for. Mark: belongs to something in the
// view. The others are columns, which are filled from the edge of the screen.
ENUM(HudHome, Fixed, Top, UpperLeft, BesideUpperLeft, UpperRight, Hands, World, Mark)

// A part of the HUD that must not cover other parts. It says where it belongs, and HudLayout finds the place:
//     "HudPlace": {"_home": "Top", "_order": 2}
// A part that the player needs now, because it has stopped the player or the player has opened it, is always shown. If
// there is no free place, other parts make way, even buttons:
//     "HudPlace": {"_home": "Hands", "_isNeeded": true}
class HudPlace : public Component {
    COMPONENT(HudPlace, Component)
public:
    // All parts, in the order in which they choose their places.
    static const std::vector<HudPlace*>& All() { return *_all; }

    HudHome Home() const { return _home; }
    bool IsNeeded() const { return _isNeeded; }
    bool IsSeen() const;
    Rect Area() const;   // in pixels, at full size
    Vec2 WantedCorner(); // for a mark
    Vec2 LastCorner() const { return CornerAt(_placed); }
    void MoveTo(Vec2 corner);
    void MakeWay(bool hides); // hides the part until the next call

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Vec2 CornerAt(Vec3 place) const;

    static inline Static<std::vector<HudPlace*>> _all;

    HudHome _home = HudHome::Fixed;
    int _order = 0; // in a column, the lowest number is nearest to the edge
    bool _isNeeded = false;

    // For a mark: where it wants to be, and where MoveTo has put it.
    Vec3 _wanted, _placed;
};
