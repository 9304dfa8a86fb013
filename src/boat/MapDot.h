#pragma once
#include "engine/data/Record.h"
#include "engine/scene/Component.h"

class Picture;

// A dot on a radar. When the beam passes, the dot jumps to the present place of its friend or island and lights up,
// then stays there and fades.
struct MapDot {
    RECORD(MapDot)
    void Hide();
    void TriggerPing();
    bool RecentlyPinged() const;
    // `worldPos` and `offset`, the player's place, are metres east and north in the world. A dot farther than
    // `maxPosDist` from the middle of the map is shown at its rim.
    void Move(Vec2 worldPos, Vec2 offset, float mapScale, float zoomMultiplier, float maxPosDist);
    Vec2 RealtimeLocalPos; // where the dot would be on the map now

private:
    Ref<Picture> _dot;

    double _pingTime = -1;
    Vec2 _realtimeWorldPos, _pingedPos;
    Vec2 _baseSizeDelta;
    bool _hasBaseSize = false;
};
