#include "hud/PromptButton.h"
#include "GameFramework/UI/GuideUIStyle.h"
#include "GameFramework/UI/OceanUI.h"
#include "GameFramework/UI/OceanUISprites.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "items/LookAtPrompt.h"

FIELDS(PromptButton, _icon, _label, _price)

static constexpr float WhiteOutline = 0.3f; // around white letters on blue
static constexpr int CoinIcon = 2, GiftIcon = 15;

void PromptButton::Show(const PromptAction& action) {
    object.SetActive(true);
    OceanUISprites::Apply(Get<Picture>(), action.isAdvert ? "gold" : "blue");
    _label->SetText(action.label);
    _label->SetColor(action.isAdvert ? OceanUI::Ink : Color::White);
    TextStyle style = _label->Style();
    style.outlineWidth = action.isAdvert ? 0 : WhiteOutline;
    _label->SetStyle(style);
    _icon->object.SetActive(action.isAdvert || !action.price.empty());
    _icon->SetSprite(GuideUIStyle::Icon(action.isAdvert ? GiftIcon : CoinIcon));
    _price->object.SetActive(!action.price.empty());
    _price->SetText(action.price);
}
