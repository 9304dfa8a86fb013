#include "GameFramework/UI/OceanUISprites.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

static constexpr Color PressedTint{0.8f, 0.9f, 1, 1}, DisabledTint{0.68f, 0.72f, 0.77f, 0.65f};

static Sprite* SpriteOf(std::string_view kind) {
    if (kind == "frame") return Sprite::Load("GuideUI/Window");
    if (kind == "gold") return Sprite::Load("GuideUI/GoldButton");
    if (kind == "pale") return Sprite::Load("GuideUI/PaleButton");
    if (kind == "close") return Sprite::Load("GuideUI/CloseButton");
    return Sprite::Load("GuideUI/BlueButton");
}

void OceanUISprites::Apply(Picture* image, std::string_view kind) {
    Sprite* sprite = image ? SpriteOf(kind) : nullptr;
    if (!sprite) return;
    image->SetSprite(sprite);
    image->SetKeepAspect(kind == "close");
    image->SetColor(Color::White);
    if (kind == "close")
        for (Label* text : image->object.AllInChildren<Label>()) text->object.SetActive(false);
    Configure(image->Get<Control>());
}

void OceanUISprites::Configure(Control* button) {
    if (button) button->SetTints(Color::White, PressedTint, DisabledTint);
}

Sprite* OceanUISprites::HeaderIcon(int index) {
    return Sprite::Cell("GuideUI/OceanHeaderIcons", 2, 2, index);
}
