#include "hud/PromptButton.h"
#include "GameFramework/UI/OceanUI.h"
#include "GameFramework/UI/OceanUISprites.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "items/LookAtPrompt.h"
#include "texts/LocalizationManager.h"

FIELDS(PromptButton, _icon, _label, _price)

static constexpr float WhiteOutline = 0.3f; // around white letters on blue

static const char* IconFor(const PromptAction& action) {
    if (action.isAdvert) return "GuideUI/PlayIcon";
    if (action.label == LocalizationManager::Text("Buy")) return "GuideUI/BagIcon";
    if (action.label == LocalizationManager::TalkLocalized()) return "GuideUI/ChatIcon";
    return action.price.empty() ? nullptr : "GuideUI/Coin";
}

void PromptButton::Show(const PromptAction& action) {
    object.SetActive(true);
    OceanUISprites::Apply(Get<Picture>(), action.isAdvert ? "gold" : "blue");
    _label->SetText(action.label);
    _label->SetColor(action.isAdvert ? OceanUI::Ink : Color::White);
    TextStyle style = _label->Style();
    style.outlineWidth = action.isAdvert ? 0 : WhiteOutline;
    _label->SetStyle(style);
    const char* icon = IconFor(action);
    _icon->object.SetActive(icon);
    if (icon) _icon->SetSprite(Sprite::Load(icon));
    _price->object.SetActive(!action.price.empty());
    _price->SetText(action.price);
}
