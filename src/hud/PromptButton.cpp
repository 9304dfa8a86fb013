#include "hud/PromptButton.h"
#include "GameFramework/UI/OceanUI.h"
#include "GameFramework/UI/OceanUISprites.h"
#include "engine/core/Format.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "items/LookAtPrompt.h"

FIELDS(PromptButton, _icon, _label, _price)

static constexpr float WhiteOutline = 0.3f; // around white letters on blue

static std::string_view IconFor(const PromptAction& action) {
    if (action.isAdvert) return "PlayIcon";
    return !action.icon.empty() || action.price.empty() ? action.icon : "Coin";
}

void PromptButton::SetUsable(bool usable) {
    Get<CanvasGroup>()->SetAlpha(usable ? 1 : OceanUI::UnusableAlpha);
}

void PromptButton::Show(const PromptAction& action) {
    object.SetActive(true);
    SetUsable(true);
    _isUse = action.isUse;
    _isDrop = action.isDrop;
    OceanUISprites::Apply(Get<Picture>(), action.isAdvert ? "gold" : "blue");
    _label->SetText(action.label);
    _label->SetColor(action.isAdvert ? OceanUI::Ink : Color::White);
    TextStyle style = _label->Style();
    style.outlineWidth = action.isAdvert ? 0 : WhiteOutline;
    _label->SetStyle(style);
    std::string_view icon = IconFor(action);
    _icon->object.SetActive(!icon.empty());
    if (!icon.empty()) _icon->SetSprite(Sprite::Load(Format("GuideUI/{}", icon)));
    _price->object.SetActive(!action.price.empty());
    _price->SetText(action.price);
}
