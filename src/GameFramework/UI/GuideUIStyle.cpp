/*
 * Draws the shapes behind guide screens in code and dresses pictures with them. Shape first looks
 * for a finished sprite under its path; only if there is none does LookOf choose the colours and
 * DrawShape compute the pixels, and the result is kept for later calls. Skin puts such a shape on
 * a picture, while AddIcon cuts its sprite from a sheet of 4 by 4 cells.
 */
#include "GameFramework/UI/GuideUIStyle.h"
#include "GameFramework/UI/OceanUI.h"
#include "engine/core/Format.h"
#include "engine/graphics/Texture.h"
#include "engine/math/Math.h"
#include "engine/ui/Picture.h"

static constexpr int ShapeSize = 128;
// Corner must stay below ShapeBorder, so that the rounding lies within the sprite's borders and
// isn't stretched with its middle.
static constexpr float ShapeBorder = 30, Corner = 24, Disc = 63;
static constexpr float Highlight = 112; // the rows above this one are brighter
static constexpr Color Water{0.36f, 0.86f, 1, 1};

namespace {
struct ShapeLook {
    std::string_view kind;
    Color below, above;
    float band = 0; // width of the border
    Color bandColor;
    // How much of bandColor is mixed into the fill: 0 leaves the fill, 1 hides it.
    float bandShare = 0;
    bool hasHighlight = false;
};
} // namespace

static const ShapeLook& LookOf(std::string_view kind) {
    static const ShapeLook looks[] = {
        {"cream", {0.96f, 0.94f, 0.88f, 1}, {1, 0.995f, 0.97f, 1}, 2, {0.82f, 0.79f, 0.70f, 1}, 1},
        {"blue", {0, 0.43f, 0.9f, 1}, {0.02f, 0.78f, 1, 1}, 3, Water, 0.85f, true},
        {"circle", {0, 0.43f, 0.9f, 1}, {0.02f, 0.78f, 1, 1}, 3, Water, 0.85f, true},
        {"navy", {0.025f, 0.17f, 0.32f, 0.96f}, {0.03f, 0.27f, 0.49f, 0.96f}, 3, Water, 0.85f},
        {"white", {0.95f, 0.985f, 1, 1}, {1, 1, 1, 1}, 3, Water, 0.85f},
        {"round", Color::White, Color::White},
        {"plain", Color::White, Color::White},
    };
    for (const ShapeLook& look : looks)
        if (look.kind == kind) return look;
    // An unknown kind gets the last look, so "plain" must stay at the end of the table.
    return std::end(looks)[-1];
}

// Distance to the edge of a rounded box; negative inside.
static float DistanceToEdge(float x, float y, float radius) {
    constexpr float middle = (ShapeSize - 1) / 2.f;
    // Disc - radius is half the length of the straight sides. With radius 24, the pixel x = 0, y =
    // 63 has qx = 63.5 - 39 = 24.5 and lies 0.5 outside; x = 1 lies 0.5 inside.
    float qx = std::abs(x - middle) - (Disc - radius), qy = std::abs(y - middle) - (Disc - radius);
    return std::min(std::max(qx, qy), 0.f) + std::hypot(std::max(qx, 0.f), std::max(qy, 0.f)) - radius;
}

static Image DrawShape(const ShapeLook& look) {
    Image image(ShapeSize, ShapeSize);
    // With Disc as the radius no straight sides are left, which makes the box a circle.
    float radius = look.kind == "circle" || look.kind == "round" ? Disc : Corner;
    for (int y = 0; y < ShapeSize; y++)
        for (int x = 0; x < ShapeSize; x++) {
            auto row = static_cast<float>(y);
            float distance = DistanceToEdge(static_cast<float>(x), row, radius);
            Color color = Lerp(look.below, look.above, row / (ShapeSize - 1));
            // Smooths the edge over one pixel: the look's full alpha at a distance of -1 or less,
            // half of it at -0.5, none from 0 on.
            float alpha = color.a * (1 - Clamp01(distance + 1));
            // The highlight is left out on the band. Inside, it grows from nothing at row 112 to
            // (127 - 112) * 0.18 / 15 = 0.18 of white at row 127.
            if (look.band > 0 && distance > -look.band)
                color = Lerp(color, look.bandColor, look.bandShare);
            else if (look.hasHighlight)
                color = Lerp(color, Color::White, Clamp01((row - Highlight) * 0.18f / 15));
            image.At(x, y) = ToPixel(color.WithAlpha(alpha));
        }
    return image;
}

Sprite* GuideUIStyle::Shape(std::string_view kind) {
    std::string path = Format("GuideUI/Shapes/{}", kind);
    if (auto* known = Assets::Load<Sprite>(path)) return known;
    auto* texture = Assets::Add(path, std::make_unique<Texture>(DrawShape(LookOf(kind))));
    // A circle has no borders and scales as a whole, which is why Skin keeps its aspect. The
    // borders of "round" are 64 each and meet in the middle, so its ends stay half circles when it
    // is stretched.
    float border = kind == "circle" ? 0 : kind == "round" ? ShapeSize / 2 : ShapeBorder;
    return Assets::Add(path,
                       Sprite::Cut(texture, {{}, {ShapeSize, ShapeSize}}, {border, border, border, border}));
}

Sprite* GuideUIStyle::Icon(int index) { return Sprite::Cell("GuideUI/Icons", 4, 4, index); }

void GuideUIStyle::Skin(Picture& image, std::string_view kind) {
    image.SetSprite(Shape(kind));
    image.SetKeepAspect(kind == "circle");
    image.SetColor(Color::White);
}

Picture* GuideUIStyle::AddIcon(Object& parent, int index, Vec2 position, Vec2 size) {
    auto* icon = Object::Create(Format("Icon {}", index), &parent)->Add<Picture>();
    icon->SetSprite(Icon(index));
    icon->SetKeepAspect(true);
    icon->SetTakesPointer(false);
    OceanUI::Place(icon->GetRect(), position, size);
    return icon;
}
