#include "guide/TutorialManager.h"
#include "GameFramework/Setter.h"
#include "core/ClientSettings.h"
#include "core/GameRules.h"
#include "core/Server.h"
#include "engine/input/RawInput.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "guide/Tutorial.h"
#include "guide/TutorialBox.h"
#include "player/Player.h"

FIELDS(TutorialManager, _startingTutorial, _tutorialHolder, _box)
FIELDS(TutorialGuideArrow, _tutorial, _arrow, _isForFingers)

void TutorialManager::OnStart() {
    Setter::SetSingleInstance(_instance, this);
    if (GameRules::Current->IsStory() && !Player::LocalPlayer->HasFinishedTutorial())
        Teach(_startingTutorial);
}

void TutorialManager::Teach(const Tutorial* lesson) {
    _current = lesson;
    if (!lesson) return Server::Instance->SendFinishedTutorial(*Player::LocalPlayer);
    lesson->FinishingEvent().Add(this, [this, lesson] { OnDone(lesson); });
    _currentBox = Instantiate(_box, &_tutorialHolder->object)->Get<TutorialBox>();
    _currentBox->Initialize(*lesson);
}

void TutorialManager::OnDone(const Tutorial* lesson) {
    lesson->FinishingEvent().Remove(this);
    _currentBox->Finish(*lesson);
    Teach(lesson->NextTutorial());
}

void TutorialManager::OnFrame() {
    if (!ClientSettings::CheatsEnabled || !RawInput::WentDown("comma")) return;
    _hide = !_hide;
    _tutorialHolder->SetAlpha(_hide ? 0 : 1);
}

void TutorialGuideArrow::OnFrame() {
    bool isShown = _tutorial && TutorialManager::Current() == _tutorial &&
                   (!_isForFingers || RawInput::Style() == InputStyle::Touch);
    if (_arrow->IsSwitchedOn() != isShown) _arrow->SetActive(isShown);
}
