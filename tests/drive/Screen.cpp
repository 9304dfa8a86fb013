#include "drive/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"

static Vec2 MiddleOf(const ScreenRect& rect) {
    auto corners = rect.Corners();
    Vec3 middle = (corners[0] + corners[2]) * 0.5f;
    const Canvas* canvas = rect.GetCanvas();
    if (canvas && canvas->IsInWorld())
        middle = Camera::Main() ? Camera::Main()->ToScreen(middle) : -Vec3::One;
    return middle.z < 0 ? -Vec2{1, 1} : Vec2{middle.x, middle.y};
}

static bool IsOnScreen(Vec2 pixel) {
    Vec2 size = Canvas::ScreenSize();
    return pixel.x >= 0 && pixel.y >= 0 && pixel.x < size.x && pixel.y < size.y;
}

template<class Visit> static void ForEachText(Visit visit) {
    for (Canvas* canvas : Canvas::Sorted())
        for (Graphic* graphic : canvas->Graphics())
            if (auto* label = dynamic_cast<Label*>(graphic))
                if (graphic->IsVisible() && !label->Text().empty() &&
                    IsOnScreen(MiddleOf(graphic->GetRect())))
                    visit(*label, StripMarkup(label->Text()));
}

std::vector<std::string> Screen::Texts() {
    std::vector<std::string> texts;
    ForEachText([&](Label&, std::string text) { texts.push_back(std::move(text)); });
    return texts;
}

bool Screen::HasText(std::string_view part) {
    bool has = false;
    ForEachText([&](Label&, const std::string& text) { has |= text.find(part) != text.npos; });
    return has;
}

// What a finger on a part of the screen presses.
static Object* PressedBy(Object& part) {
    for (Object* at = &part; at; at = at->Parent())
        for (Component* component : at->Components())
            if (dynamic_cast<PressHandler*>(component)) return at;
    return nullptr;
}

bool Screen::FindControl(std::string_view name, Vec2& pixel) {
    Object* found = nullptr;
    ForEachText([&](Label& label, const std::string& text) {
        if (text == name)
            if (Object* pressed = PressedBy(label.object)) found = pressed;
    });
    for (Canvas* canvas : Canvas::Sorted())
        for (Graphic* graphic : canvas->Graphics())
            if (graphic->object.Name() == name && graphic->TakesPointer()) found = &graphic->object;
    if (!found) return false;
    pixel = MiddleOf(ScreenRect::Of(*found));
    Graphic* hit = Pointer::HitTest(pixel);
    return hit && (hit->object.IsPartOf(*found) || found->IsPartOf(hit->object));
}

std::vector<std::pair<std::string, Vec2>> Screen::Controls() {
    std::vector<std::pair<std::string, Vec2>> controls;
    for (Canvas* canvas : Canvas::Sorted())
        for (Graphic* graphic : canvas->Graphics()) {
            if (!graphic->TakesPointer() || !graphic->object.Get<Control>()) continue;
            Vec2 pixel = MiddleOf(graphic->GetRect());
            if (IsOnScreen(pixel) && Pointer::HitTest(pixel) == graphic)
                controls.emplace_back(graphic->object.Name(), Flip(pixel));
        }
    return controls;
}

Vec2 Screen::Flip(Vec2 pixel) { return {pixel.x, Canvas::ScreenSize().y - pixel.y}; }
