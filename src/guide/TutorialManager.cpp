#include "guide/TutorialManager.h"
#include "GameFramework/Setter.h"
#include "core/GameRules.h"
#include "core/Server.h"
#include "guide/Tutorial.h"
#include "player/Player.h"

FIELDS(TutorialManager, _startingTutorial)
FIELDS(TutorialGuideArrow, _tutorial)

void TutorialManager::OnStart() {
    Setter::SetSingleInstance(_instance, this);
    if (!GameRules::Current->IsStory() || Player::LocalPlayer->HasFinishedTutorial()) return;
    _current = _startingTutorial;
    for (const Tutorial* step = _current; step; step = step->NextTutorial()) {
        step->FinishingEvent().Add(this, [this, step] { Learn(step); });
        if (step->IsKnownTo(**Player::LocalPlayer)) _learned.insert(step);
    }
}

void TutorialManager::Learn(const Tutorial* step) {
    if (!_current) return;
    _learned.insert(step);
    while (_current && _learned.contains(_current)) _current = _current->NextTutorial();
    if (!_current) Server::Instance->SendFinishedTutorial(*Player::LocalPlayer);
}

void TutorialManager::Finish() {
    if (!Current()) return;
    _instance->_current = nullptr;
    Server::Instance->SendFinishedTutorial(*Player::LocalPlayer);
}

const Object* TutorialGuideArrow::Target() {
    const Tutorial* current = TutorialManager::Current();
    std::erase_if(*Arrows, [](const Ref<TutorialGuideArrow>& arrow) { return !arrow; });
    for (const Ref<TutorialGuideArrow>& arrow : *Arrows)
        if (current && arrow->_tutorial == current) return &arrow->object;
    return nullptr;
}
