#include "quests/QuestInteractable.h"
#include "core/Server.h"
#include "engine/graphics/MeshRenderer.h"
#include "hud/LookAtPrompt.h"
#include "hud/PlayerUI.h"
#include "player/Player.h"
#include "player/PlayerHolding.h"
#include "quests/NPC.h"

FIELDS(QuestInteractable, _npc, _meshToUpdate)

void QuestInteractable::SetQuest(const NPCQuest* quest) {
    if (std::exchange(_quest, quest) == quest) return;
    object.SetActive(quest);
    if (quest) _meshToUpdate->SetMesh(quest->RewardMesh());
}

void QuestInteractable::Hover() {
    if (!IsHovering() && _quest) {
        auto take = [] { (*Player::LocalPlayer)->Holding()->TryInteractFromUI(); };
        PlayerUI::SetLookAtText({.text = _quest->RewardName(),
                                 .actions = {{LocalizationManager::TakeLocalized(), take}},
                                 .target = TextTarget()});
    }
    Interactable::Hover();
}

void QuestInteractable::UnHover() {
    if (_quest) PlayerUI::HideLookAtText(_quest->RewardName());
    Interactable::UnHover();
}

void QuestInteractable::Interact(Player* player) {
    if (!Server::Instance || !_quest) return;
    Interactable::Interact(player);
    Server::Instance->TakeItemFromNpc(player, _npc->ID());
}
