#pragma once
#include "engine/data/Record.h"
#include "engine/scene/Component.h"

class Picture;

// A dot on a radar. When the beam passes, the dot lights up where its friend or island is now, then stays there and
// fades.
struct MapDot {
    RECORD(MapDot)
    void Hide();
    void TriggerPing();
    bool RecentlyPinged() const;
    // Both places are metres east and north in the world; the offset is where the player is. A dot that would be
    // farther than `maxPosDist` from the middle of the map is shown on its rim.
    void Move(Vec2 worldPos, Vec2 offset, float mapScale, float zoomMultiplier, float maxPosDist);
    Vec2 RealtimeLocalPos; // where the dot would light up on the map now

private:
    Ref<Picture> _dot;

    double _pingTime = -1;
    Vec2 _realtimeWorldPos, _pingedPos;
    Vec2 _baseSizeDelta;
    bool _hasBaseSize = false;
};
