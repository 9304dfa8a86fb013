#pragma once
#include "engine/data/Record.h"
#include "engine/scene/Component.h"

class Picture;

// Something that a radar shows: it lights up where it is when the beam comes by, stays there and fades.
struct MapDot {
    RECORD(MapDot)
    void Hide();
    void TriggerPing();
    bool RecentlyPinged() const;
    // Places are east and north in the world; the offset is that of who looks. What is farther away than `maxPosDist` on
    // the map sits on its rim.
    void Move(Vec2 worldPos, Vec2 offset, float mapScale, float zoomMultiplier, float maxPosDist);
    Vec2 RealtimeLocalPos; // on the map, now

private:
    Ref<Picture> _dot;

    double _pingTime = -1;
    Vec2 _realtimeWorldPos, _pingedPos;
    Vec2 _baseSizeDelta;
    bool _hasBaseSize = false;
};
