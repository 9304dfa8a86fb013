#include "drive/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"

static Vec2 MiddleOf(const Graphic& graphic) {
    auto corners = graphic.GetRect().Corners();
    Vec3 middle = (corners[0] + corners[2]) * 0.5f;
    return {middle.x, middle.y};
}

static bool IsOnScreen(Vec2 pixel) {
    Vec2 size = Canvas::ScreenSize();
    return pixel.x >= 0 && pixel.y >= 0 && pixel.x < size.x && pixel.y < size.y;
}

template<class Visit> static void ForEachText(Visit visit) {
    for (Canvas* canvas : Canvas::Sorted())
        for (Graphic* graphic : canvas->Graphics())
            if (auto* label = dynamic_cast<Label*>(graphic))
                if (graphic->IsVisible() && !label->Text().empty() && IsOnScreen(MiddleOf(*graphic)))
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

bool Screen::FindControl(std::string_view name, Vec2& pixel) {
    Object* found = nullptr;
    ForEachText([&](Label& label, const std::string& text) {
        if (text == name)
            if (auto* control = label.object.GetInParents<Control>()) found = &control->object;
    });
    for (Canvas* canvas : Canvas::Sorted())
        for (Graphic* graphic : canvas->Graphics())
            if (graphic->object.Name() == name && graphic->TakesPointer()) found = &graphic->object;
    if (!found) return false;
    auto corners = ScreenRect::Of(*found).Corners();
    Vec3 middle = (corners[0] + corners[2]) * 0.5f;
    pixel = {middle.x, middle.y};
    Graphic* hit = Pointer::HitTest(pixel);
    return hit && (hit->object.IsPartOf(*found) || found->IsPartOf(hit->object));
}

Vec2 Screen::Flip(Vec2 pixel) { return {pixel.x, Canvas::ScreenSize().y - pixel.y}; }
