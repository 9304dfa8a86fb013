#include "items/GrillInteractable.h"
#include "GameFramework/SoundManager.h"
#include "creatures/Creature.h"
#include "engine/core/Format.h"
#include "items/GrillBox.h"
#include "items/LookAtPrompt.h"
#include "player/Player.h"
#include "player/PlayerHolding.h"
#include "texts/LocalizationManager.h"

FIELDS(GrillInteractable, _grill)

bool GrillInteractable::CanGrill(const Item* held) const {
    const auto* food = held ? held->Get<Creature>() : nullptr;
    return _grill->IsUnlocked() && food && food->CanBeEaten() && food->Cookness() < Item::Done;
}

void GrillInteractable::Hover() {
    Item* held = Player::LocalPlayer->Holding()->HeldItem();
    if (!IsHovering() || held != _offered || CanGrill(held) != _canGrill) {
        _offered = held;
        _canGrill = CanGrill(held);
        LookAtPrompt prompt{.text = LocalizationManager::Text("Grill")};
        if (!_grill->IsUnlocked())
            prompt.text += Format("\n<size=70%>({0})</size>", LocalizationManager::Text("GrillIsCold"));
        else if (_canGrill)
            prompt.actions = {UseAction(LocalizationManager::Text("PutOnGrill"))};
        else if (!held)
            prompt.text += Format("\n<size=70%>({0})</size>", LocalizationManager::Text("BringFood"));
        ShowPrompt(prompt);
    }
    Interactable::Hover();
}

void GrillInteractable::Interact(Player* player) {
    Interactable::Interact(player);
    Item* held = player->Holding()->HeldItem();
    if (!CanGrill(held)) return GameFramework::SoundManager::PlayError();
    held->ThrowTo(object.Position());
}
