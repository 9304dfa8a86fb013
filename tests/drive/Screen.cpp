#include "drive/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

// The pixel of a point in a part's own space; negative behind the camera.
static Vec2 PixelOf(const ScreenRect& part, Vec2 point) {
    Vec3 place = part.object.ToWorld({point.x, point.y, 0});
    const Canvas* canvas = part.GetCanvas();
    if (canvas && canvas->IsInWorld()) place = Camera::Main() ? Camera::Main()->ToScreen(place) : -Vec3::One;
    return place.z < 0 ? -Vec2{1, 1} : Vec2{place.x, place.y};
}

static Vec2 MiddleOf(const ScreenRect& part) { return PixelOf(part, part.Area().Center()); }

static bool IsOnScreen(Vec2 pixel) {
    Vec2 size = Canvas::ScreenSize();
    return pixel.x >= 0 && pixel.y >= 0 && pixel.x < size.x && pixel.y < size.y;
}

// ---- Texts

static float OpacityOf(const Graphic& part) {
    float opacity = part.IsVisible() ? part.GetColor().a : 0;
    for (const Object* at = &part.object; at; at = at->Parent())
        if (const auto* group = at->Get<CanvasGroup>()) opacity *= group->Alpha();
    return opacity;
}

// Points all over the characters, in the label's own space. Empty if some characters are left out.
static std::vector<Vec2> PointsOf(Label& label) {
    static constexpr float Above = 0.7f; // the height of a character, in font sizes
    const TextLayout& text = label.Laid();
    for (const TextCharacter& character : text.Characters())
        if (character.code > ' ' && character.sprite.empty() && !character.isVisible) return {};
    std::vector<Vec2> points;
    Vec2 corner = label.GetRect().Area().min;
    for (const TextLine& line : text.Lines())
        for (float along : {0.0f, 0.25f, 0.5f, 0.75f, 1.0f})
            for (float up : {0.0f, Above})
                points.push_back(corner + Vec2{line.x + line.width * along, line.baseline + line.size * up});
    return points;
}

static bool IsMasked(const Object& part, Vec2 pixel) {
    for (const Object* at = &part; at; at = at->Parent())
        if (const auto* mask = at->Get<RectMask>(); mask && !mask->LetsSee(pixel)) return true;
    return false;
}

// What a finger on a part of the screen presses.
static Object* PressedBy(Object& part) {
    for (Object* at = &part; at; at = at->Parent())
        for (Component* component : at->Components())
            if (dynamic_cast<PressHandler*>(component)) return at;
    return nullptr;
}

// What is drawn over the pixel after the label. Buttons know where their own pictures may lie.
static const Graphic* CoverOf(const Label& label, Vec2 pixel) {
    const Object* button = PressedBy(label.object);
    bool isBehind = true;
    for (Canvas* canvas : Canvas::Sorted())
        for (const Graphic* graphic : canvas->Graphics()) {
            if (graphic == &label) isBehind = false;
            bool mayCover = !isBehind && !canvas->IsInWorld() && dynamic_cast<const Picture*>(graphic);
            if (mayCover && graphic->GetRect().Contains(pixel) && OpacityOf(*graphic) > 0.5f &&
                !IsMasked(graphic->object, pixel) && (!button || PressedBy(graphic->object) != button))
                return graphic;
        }
    return nullptr;
}

static std::string ProblemOf(Label& label) {
    static constexpr float LeastHeight = 0.007f; // of a character, in heights of the screen
    if (OpacityOf(label) < 0.5f) return "it is hidden";
    std::vector<Vec2> points = PointsOf(label);
    if (points.empty()) return "it is cut off";
    float height = Distance(PixelOf(label.GetRect(), points[0]), PixelOf(label.GetRect(), points[1]));
    if (height < Canvas::ScreenSize().y * LeastHeight) return "it is too small";
    for (Vec2 point : points) {
        Vec2 pixel = PixelOf(label.GetRect(), point);
        if (!IsOnScreen(pixel) || IsMasked(label.object, pixel)) return "it isn't all on the screen";
        if (const Graphic* cover = CoverOf(label, pixel)) return "under \"" + cover->object.Name() + "\"";
    }
    return "";
}

template<class Visit> static void ForEachText(Visit visit) {
    for (Canvas* canvas : Canvas::Sorted())
        for (Graphic* graphic : canvas->Graphics())
            if (auto* label = dynamic_cast<Label*>(graphic); label && !label->Text().empty())
                visit(*label, StripMarkup(label->Text()));
}

std::vector<std::string> Screen::Texts() {
    std::vector<std::string> texts;
    ForEachText([&](Label& label, std::string text) {
        if (ProblemOf(label).empty()) texts.push_back(std::move(text));
    });
    return texts;
}

std::string Screen::WhyUnread(std::string_view part) {
    std::string problem = "there is no such text";
    ForEachText([&](Label& label, const std::string& text) {
        if (!problem.empty() && text.find(part) != text.npos) problem = ProblemOf(label);
    });
    return problem;
}

// ---- Controls

Object* Screen::FindControl(std::string_view name, Vec2& pixel) {
    Object* found = nullptr;
    ForEachText([&](Label& label, const std::string& text) {
        if (text == name && label.IsVisible())
            if (Object* pressed = PressedBy(label.object)) found = pressed;
    });
    for (Canvas* canvas : Canvas::Sorted())
        for (Graphic* graphic : canvas->Graphics())
            if (graphic->object.Name() == name && graphic->TakesPointer()) found = &graphic->object;
    if (!found) return nullptr;
    pixel = MiddleOf(ScreenRect::Of(*found));
    const Graphic* hit = Pointer::HitTest(pixel);
    bool isHit = hit && (hit->object.IsPartOf(*found) || found->IsPartOf(hit->object));
    return isHit ? found : nullptr;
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
