#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/WorldPainter.h"
#include "engine/platform/Window.h"

// Pixels; see View. Targets are pictures of few things, which are looked at closely.
static constexpr float PortraitBlur = 0.4f;

FIELDS(Camera, _fov, _flatHeight, _near, _far, _layers, _clear, _background, _order, _fog, _light)

void Camera::OnEnable() { WorldPainter::Get().cameras.push_back(this); }
void Camera::OnDisable() { std::erase(WorldPainter::Get().cameras, this); }

Camera* Camera::Main() {
    Camera* front = nullptr;
    for (Camera* camera : WorldPainter::Get().cameras)
        if (!camera->_target && (!front || camera->_order >= front->_order)) front = camera;
    return front;
}

void Camera::SetLight(Light* light) { _light = light; }

void Camera::Draw() {
    if (_target && Window::IsOpen()) WorldPainter::Get().DrawTarget(*this);
}

// ---- Geometry

Vec2 Camera::Pixels() const {
    int width = _target ? _target->Width() : Window::Width(),
        height = _target ? _target->Height() : Window::Height();
    return {static_cast<float>(std::max(width, 1)), static_cast<float>(std::max(height, 1))};
}

Mat4 Camera::Projection(Vec2 pixels) const {
    float aspect = pixels.x / pixels.y;
    return _flatHeight > 0 ? Mat4::Orthographic(_flatHeight, aspect, _near, _far)
                           : Mat4::Perspective(_fov, aspect, _near, _far);
}

View Camera::GetView(int width, int height) const {
    Vec2 pixels{static_cast<float>(width), static_cast<float>(height)};
    View view(object.Position(), object.Rotation(), Projection(pixels), height);
    if (_target) view.blur = PortraitBlur;
    view.isCarried = _isCarried;
    return view;
}

Vec3 Camera::ToScreen(Vec3 world) const {
    Vec2 pixels = Pixels();
    Vec3 seen = object.Rotation().Inverse() * (world - object.Position());
    Mat4 projection = Projection(pixels);
    float depth = std::abs(seen.z) < 1e-6f ? 1e-6f : seen.z;
    float scale = _flatHeight > 0 ? 1 : 1 / depth;
    return {(seen.x * projection.m[0][0] * scale + 1) * pixels.x / 2,
            (seen.y * projection.m[1][1] * scale + 1) * pixels.y / 2, seen.z};
}

void Camera::PixelRay(Vec2 pixel, Vec3& from, Vec3& direction) const {
    Vec2 pixels = Pixels();
    Mat4 projection = Projection(pixels);
    Vec2 at{(pixel.x / pixels.x * 2 - 1) / projection.m[0][0],
            (pixel.y / pixels.y * 2 - 1) / projection.m[1][1]};
    Quat rotation = object.Rotation();
    from = object.Position();
    direction = rotation.Forward();
    if (_flatHeight > 0)
        from += rotation * Vec3{at.x, at.y, 0};
    else
        direction = (rotation * Vec3{at.x, at.y, 1}).Normalized();
}
