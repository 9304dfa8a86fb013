#include "boat/MapDot.h"
#include "GameFramework/UI/TweenAlpha.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "engine/ui/Picture.h"

FIELDS(MapDot, _dot)

static constexpr float PingSeconds = 3, LeastSecondsBetween = 0.5f;

static GameFramework::TweenAlpha* FadeOut(Picture& dot, float seconds) {
    return GameFramework::UITweener::Begin<GameFramework::TweenAlpha>(dot.object, seconds, 0.0f);
}

void MapDot::Hide() { FadeOut(*_dot, 0); }

bool MapDot::RecentlyPinged() const {
    return _pingTime >= 0 && Time::Now() - _pingTime < LeastSecondsBetween;
}

void MapDot::TriggerPing() {
    _pingTime = Time::Now();
    _pingedPos = _realtimeWorldPos;
    _dot->GetRect().SetPosition(RealtimeLocalPos);
    FadeOut(*_dot, PingSeconds)->from = 1;
}

static Vec2 OnMap(Vec2 way, float maxPosDist) {
    float length = way.Length();
    return length > maxPosDist ? way * (maxPosDist / length) : way;
}

void MapDot::Move(Vec2 worldPos, Vec2 offset, float mapScale, float zoomMultiplier, float maxPosDist) {
    ScreenRect& rect = _dot->GetRect();
    if (!std::exchange(_hasBaseSize, true)) _baseSizeDelta = rect.SizeDelta();
    float size = zoomMultiplier * 15; // at the usual zoom, the dot has its original size
    rect.SetSizeDelta(_baseSizeDelta * (std::clamp(size, 0.25f, 4.0f) * 0.55f));

    _realtimeWorldPos = worldPos;
    float scale = mapScale * zoomMultiplier;
    RealtimeLocalPos = OnMap((worldPos - offset) * scale, maxPosDist);
    rect.SetPosition(OnMap((_pingedPos - offset) * scale, maxPosDist));
}
