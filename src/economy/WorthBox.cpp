#include "economy/WorthBox.h"
#include "GameFramework/SoundManager.h"
#include "engine/core/Format.h"
#include "items/Item.h"
#include "items/LookAtPrompt.h"
#include "player/Player.h"
#include "player/PlayerHolding.h"
#include "texts/LocalizationManager.h"

FIELDS(WorthBox, _text, _action)

const std::string* WorthBox::ObstacleTo(const Item& item) {
    if (item.IsAlive()) return &LocalizationManager::Text("StillAlive");
    return item.TotalWorth() > 0 ? nullptr : &LocalizationManager::Text("Worthless");
}

void WorthBox::Hover() {
    Item* held = Player::LocalPlayer->Holding()->HeldItem();
    int worth = held ? held->TotalWorth() : 0;
    if (!IsHovering() || held != _offered || worth != _worth) {
        _offered = held;
        _worth = worth;
        ShowOffer();
    }
    Interactable::Hover();
}

void WorthBox::ShowOffer() {
    if (!_offered && _text.empty()) return HidePrompt();
    LookAtPrompt prompt{.text = _offered ? _offered->GetName() : LocalizationManager::Text(_text),
                        .place = LookAtPrompt::Place::OnTarget};
    if (const std::string* obstacle = _offered ? ObstacleTo(*_offered) : nullptr)
        prompt.text += Format("\n<size=70%>({0})</size>", *obstacle);
    else if (_offered)
        prompt.actions = {UseAction(LocalizationManager::Text(_action), std::to_string(_worth))};
    ShowPrompt(prompt);
}

void WorthBox::Interact(Player* player) {
    Interactable::Interact(player);
    Item* held = player->Holding()->HeldItem();
    if (!held || ObstacleTo(*held)) return GameFramework::SoundManager::PlayError();
    Take(*held);
}
