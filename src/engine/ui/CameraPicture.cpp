#include "engine/ui/CameraPicture.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Texture.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "engine/ui/Canvas.h"

FIELDS(CameraPicture, _camera, _pixels, _rate)

void CameraPicture::OnCreate() {
    if (!_camera) return;
    _camera->SetTarget(std::make_shared<Texture>(ToInt(_pixels.x), ToInt(_pixels.y)));
    SetTexture(_camera->Target().get());
}

// False when the picture is outside of the player's view.
bool CameraPicture::CanBeSeen() const {
    const Canvas* canvas = GetRect().GetCanvas();
    const Camera* viewer = Camera::Main();
    return canvas && (!canvas->IsInWorld() || (viewer && viewer->ToScreen(object.Position()).z > 0));
}

void CameraPicture::OnLateFrame() {
    if (!_camera || Time::Now() < _next || !CanBeSeen()) return;
    _next = Time::Now() + 1 / _rate;
    _camera->Draw();
}
