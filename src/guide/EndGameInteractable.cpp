#include "guide/EndGameInteractable.h"
#include "engine/core/Format.h"
#include "items/LookAtPrompt.h"
#include "quests/EndGameManager.h"
#include "quests/NPCManager.h"
#include "texts/LocalizationManager.h"

FIELDS(EndGameInteractable)

void EndGameInteractable::OnCreate() {
    Interactable::OnCreate();
    Instance = this;
}

void EndGameInteractable::Hover() {
    bool isNew = !IsHovering(), hasKeys = NPCManager::FinalBossKilled();
    Interactable::Hover();
    if (!isNew) return;
    using Texts = LocalizationManager;
    if (hasKeys)
        ShowPrompt({.text = Texts::GetBackLocalized(), .actions = {UseAction(Texts::Text("Interact"))}});
    else
        ShowPrompt({.text = Format("{}\n{}", Texts::CantDriveLocalized(), Texts::NoKeysLocalized()),
                    .isRefused = true});
}

void EndGameInteractable::Interact(Player* player) {
    if (!EndGameManager::CanFinishGame()) return;
    Interactable::Interact(player);
    EndGameManager::FinishGameInput();
}
