#include "quests/NPCInteractable.h"
#include "engine/scene/Time.h"
#include "items/Item.h"
#include "items/LookAtPrompt.h"
#include "player/Player.h"
#include "player/PlayerHolding.h"
#include "quests/NPC.h"
#include "texts/LocalizationManager.h"

FIELDS(NPCInteractable)

static constexpr double InteractionButtonsHideDuration = 0.5;

void NPCInteractable::OnCreate() {
    Interactable::OnCreate();
    _npc = object.GetInParents<NPC>();
}

NPC* NPCInteractable::Npc() const { return _npc; }

void NPCInteractable::Hover() {
    Interactable::Hover();
    if (Time::Real() < _interactionButtonsHiddenUntil) return;
    const Ref<PlayerHolding>& hands = (*Player::LocalPlayer)->Holding();
    bool feeds = _npc->CanAcceptItem(hands->HeldItem());
    if (std::exchange(_isShowing, true) && feeds == _showsFeedButton) return;
    _showsFeedButton = feeds;
    LookAtPrompt prompt{.text = _npc->Name(), .actions = {UseAction(LocalizationManager::TalkLocalized())}};
    if (feeds)
        prompt.actions.push_back({LocalizationManager::Text("Feed"), [hands] { hands->FeedDropFromUI(); }});
    ShowPrompt(prompt);
}

void NPCInteractable::UnHover() {
    Interactable::UnHover();
    _isShowing = false;
}

void NPCInteractable::HideInteractionButtonsTemporarily() {
    _interactionButtonsHiddenUntil = Time::Real() + InteractionButtonsHideDuration;
    _isShowing = false;
    HidePrompt();
}
