#include "combat/RedDotSight.h"
#include "core/GameInfo.h"
#include "engine/graphics/Camera.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"

FIELDS(RedDotSight, _zeroDistance, _glassRadius, _glass, _redDot)

static constexpr float DotSpeed = 16; // how fast the dot follows, a second

void RedDotSight::OnLateFrame() {
    if (!GameInfo::CurCamera) return;
    Vec3 eye = _glass->ToLocal(GameInfo::CurCamera->object.Position());
    float depth = _zeroDistance - eye.z;
    if (eye.z >= 0) return; // the eye is in front of the sight
    Vec3 dot = Lerp(eye, Vec3::Forward * _zeroDistance, -eye.z / depth);
    dot = Lerp(_redDot->LocalPosition(), {dot.x, dot.y, 0}, DotSpeed * Time::Delta());
    _redDot->SetLocalPosition(dot);
    _redDot->SetActive(dot.Length() < _glassRadius);
}
