#pragma once
#include "engine/core/Event.h"
#include "engine/data/Asset.h"
#include "texts/LocalizationManager.h"

class Player;

// What this peer's player does to finish a step.
ENUM(TutorialType, OnAddedInventory, OnItemSold, OnItemBought, OnCreatureDeath, OnHookItem, OnMovement,
     OnPickUpItem, OnRotated, OnCreatureEaten, OnTalkedWithNPC, OnPressedTab, OnInspectedCreature)

// One thing that a new player learns: data/Tutorials/Move.tutorial.json.
class Tutorial : public Asset {
    RECORD_ASSET(Tutorial, ".tutorial.json")
public:
    const std::string& TutorialTitle() const { return _tutorialTitleLocalized.Text(); }
    const std::string& TutorialDescription() const { return _tutorialDescriptionLocalized.Text(); }
    Tutorial* NextTutorial() const { return _nextTutorial; } // none: that was the last one
    Event<>& FinishingEvent() const;
    bool IsKnownTo(const Player& player) const; // what he has with him shows it

private:
    LocalizedString _tutorialTitleLocalized, _tutorialDescriptionLocalized;
    Tutorial* _nextTutorial = nullptr;
    ::TutorialType _tutorialType = ::TutorialType::OnMovement;
};
