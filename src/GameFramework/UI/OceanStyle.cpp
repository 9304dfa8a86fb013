#include "GameFramework/UI/OceanStyle.h"
#include "GameFramework/UI/GuideUIStyle.h"
#include "GameFramework/UI/OceanUI.h"
#include "GameFramework/UI/OceanUISprites.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

FIELDS(OceanStyle, _sprite, _shape, _letters)

static float SizeOf(Letters letters) {
    switch (letters) {
    case Letters::Small:
        return OceanUI::SmallSize;
    case Letters::Text:
        return OceanUI::TextSize;
    case Letters::Heading:
        return OceanUI::HeadingSize;
    case Letters::Title:
        return OceanUI::TitleSize;
    }
    return 0;
}

void OceanStyle::OnCreate() {
    if (auto* image = Get<Picture>()) {
        Color color = image->GetColor();
        if (!_shape.empty()) GuideUIStyle::Skin(*image, _shape);
        if (!_sprite.empty()) OceanUISprites::Apply(image, _sprite);
        image->SetColor(_shape == "white" ? color * OceanUI::Ivory : color);
    }
    if (auto* text = Get<Label>()) {
        TextStyle style = text->Style();
        style.font = OceanUI::Font();
        if (style.size == TextStyle().size) style.size = SizeOf(_letters); // the data file gives no size
        text->SetStyle(style);
        OceanUI::StrongText(*text);
        TextStyle strong = text->Style();
        strong.outlineWidth = style.outlineWidth; // letters on the sky need their outline
        text->SetStyle(strong);
    }
}
