#include "guide/Tutorial.h"
#include "creatures/Creature.h"
#include "economy/ItemPurchasable.h"
#include "economy/MoneyManager.h"
#include "player/PlayerCamera.h"
#include "player/PlayerEating.h"
#include "player/PlayerInventory.h"
#include "player/PlayerMovement.h"
#include "player/PlayerThinking.h"
#include "quests/NPC.h"

FIELDS(Tutorial, _tutorialTitleLocalized, _tutorialDescriptionLocalized, _onFinishedTitleLocalized,
       _onFinishedDescriptionLocalized, _nextTutorial, _tutorialType, _asksForRod)

Event<>& Tutorial::FinishingEvent() const {
    switch (_tutorialType) {
    case TutorialType::OnAddedInventory:
        return *PlayerInventory::OnAddedToInventory;
    case TutorialType::OnItemSold:
        return *MoneyManager::OnItemSold;
    case TutorialType::OnItemBought:
        return *ItemPurchasable::OnItemBought;
    case TutorialType::OnCreatureDeath:
        return *Creature::OnCreatureDeath;
    case TutorialType::OnHookItem:
        return *Item::OnHookItem;
    case TutorialType::OnMovement:
        return *PlayerMovement::OnMoved;
    case TutorialType::OnPickUpItem:
        return *Item::OnPickUpItem;
    case TutorialType::OnRotated:
        return *PlayerCamera::OnPlayerRotated;
    case TutorialType::OnCreatureEaten:
        return *PlayerEating::OnCreatureEaten;
    case TutorialType::OnTalkedWithNPC:
        return *NPC::OnTalkedWithNPC;
    case TutorialType::OnPressedTab:
        return *PlayerThinking::OnThinking;
    case TutorialType::OnInspectedCreature:
        break;
    }
    return *Creature::OnInspectedCreature;
}
