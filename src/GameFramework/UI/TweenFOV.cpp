#include "GameFramework/UI/TweenFOV.h"
#include "engine/graphics/Camera.h"

namespace GameFramework {

FIELDS(TweenFOV, from, to)

float TweenFOV::value() const { return Get<Camera>()->Fov(); }

void TweenFOV::SetValue(float value) { Get<Camera>()->SetFov(value); }

} // namespace GameFramework
