#include "GameFramework/UI/UIUtils.h"
#include "engine/graphics/Camera.h"
#include "engine/math/Bounds.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"

namespace GameFramework {

void UIUtils::LoadButtons(const Template* plan, Object& parent, std::vector<Ref<Button>>& buttons,
                          const std::vector<Choice>& choices, Component* owner) {
    LoadWidgets(plan, parent, buttons, choices, [owner](Button& button, const Choice& choice) {
        button.object.SetName(choice.name);
        button.object.GetInChildren<Label>()->SetText(choice.name);
        button.OnClicked.Clear();
        button.OnClicked.Add(owner, choice.choose);
    });
}

Vec2 UIUtils::MeasureContentSize(const Label* label, std::string_view text, float minWidth, float maxWidth,
                                 float maxHeight) {
    if (!label) return {};
    TextStyle style = label->Style();
    style.wrap = true;
    float width = std::clamp(TextLayout::Measure(text, style).x, minWidth, maxWidth);
    Vec2 size = TextLayout::Measure(text, style, width);
    return {std::clamp(size.x, minWidth, maxWidth), std::min(size.y, maxHeight)};
}

// ---- Places in the world

static constexpr Rect WholeView{{0, 0}, {1, 1}};

// Points on the edge are inside.
static bool IsWithin(const Rect& rect, Vec2 point) {
    return point.x >= rect.min.x && point.x <= rect.max.x && point.y >= rect.min.y && point.y <= rect.max.y;
}

// In shares of the camera's picture, from its lower left corner.
static std::optional<Vec2> ViewportPoint(const Camera& cam, Vec3 worldPos) {
    Vec3 pixel = cam.ToScreen(worldPos);
    if (pixel.z < 0) return std::nullopt;
    return Vec2{pixel.x / cam.Pixels().x, pixel.y / cam.Pixels().y};
}

static std::optional<Vec2> LocalPoint(const ScreenRect& rect, Vec2 pixel) {
    Vec2 local;
    return rect.ToLocal(pixel, local) ? std::optional(local) : std::nullopt;
}

std::optional<Vec2> UIUtils::WorldToZoomedViewport(const Camera& cam, Vec3 worldPos,
                                                   const Rect& rectVisible) {
    auto seen = ViewportPoint(cam, worldPos);
    if (!seen || !IsWithin(rectVisible, *seen)) return std::nullopt;
    Vec2 place = *seen - rectVisible.min, size = rectVisible.Size();
    return Vec2{place.x / size.x, place.y / size.y};
}

std::optional<Vec2> UIUtils::ZoomedViewportToUI(Vec2 viewport, const ScreenRect& uiRoot) {
    if (!IsWithin(WholeView, viewport)) return std::nullopt;
    return LocalPoint(uiRoot, viewport * Canvas::ScreenSize());
}

std::optional<Vec2> UIUtils::WorldToRootCanvasFromRTCanvas(const Camera& cam, Vec3 worldPos,
                                                           const ScreenRect& rtCanvas,
                                                           const ScreenRect& rootCanvas) {
    auto seen = ViewportPoint(cam, worldPos);
    if (!seen || !IsWithin(WholeView, *seen)) return std::nullopt;
    Vec2 place = (*seen - Vec2{0.5f, 0.5f}) * rtCanvas.Size();
    Vec3 pixel = rtCanvas.object.ToWorld({place.x, place.y, 0});
    return LocalPoint(rootCanvas, {pixel.x, pixel.y});
}

std::optional<Vec2> UIUtils::TryWorldToUIOnRenderTexture(const Camera& cam, Vec3 worldPos,
                                                         const ScreenRect& rawImage,
                                                         const ScreenRect& uiRoot) {
    auto seen = ViewportPoint(cam, worldPos);
    if (!seen) return std::nullopt;
    Bounds image;
    for (Vec3 corner : rawImage.Corners()) image.Add(corner);
    Vec2 pixel = *seen * Canvas::ScreenSize();
    bool isOnImage = IsWithin({{image.min.x, image.min.y}, {image.max.x, image.max.y}}, pixel);
    return isOnImage ? LocalPoint(uiRoot, pixel) : std::nullopt;
}

} // namespace GameFramework
