#include "guide/TutorialManager.h"
#include "GameFramework/Setter.h"
#include "GameFramework/UI/UIManager.h"
#include "core/ClientSettings.h"
#include "core/GameRules.h"
#include "core/OnlineIslandManager.h"
#include "core/Server.h"
#include "engine/input/RawInput.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "fishing/FishingRod.h"
#include "guide/Tutorial.h"
#include "guide/TutorialBox.h"
#include "player/Player.h"
#include "player/PlayerInventory.h"

FIELDS(TutorialManager, _startingTutorial, _tutorialHolder, _box)
FIELDS(TutorialGuideArrow, _tutorial, _arrow, _isForFingers)

void TutorialManager::OnStart() {
    Setter::SetSingleInstance(_instance, this);
    if (!GameRules::Current->IsStory() || Player::LocalPlayer->HasFinishedTutorial()) return;
    for (const Tutorial* lesson = _startingTutorial; lesson; lesson = lesson->NextTutorial())
        lesson->FinishingEvent().Add(this, [this, lesson] { OnDone(lesson); });
    Teach(_startingTutorial);
}

void TutorialManager::Teach(const Tutorial* lesson) {
    while (lesson && _done.contains(lesson)) lesson = lesson->NextTutorial();
    _current = lesson;
    if (!lesson) return Server::Instance->SendFinishedTutorial(*Player::LocalPlayer);
    _currentBox = Instantiate(_box, &_tutorialHolder->object)->Get<TutorialBox>();
    _currentBox->Initialize(*lesson);
}

static bool HasRod(const PlayerInventory& pockets) {
    for (int slot = 0; slot < pockets.GetTotalSlots(); slot++)
        if (const Item* item = pockets.GetItem(slot); item && item->Get<FishingRod>()) return true;
    return false;
}

void TutorialManager::OnDone(const Tutorial* lesson) {
    if (!_current || (lesson->AsksForRod() && !HasRod(*Player::LocalPlayer->Inventory()))) return;
    _done.insert(lesson);
    if (lesson != _current) return;
    _currentBox->Finish(*lesson);
    Teach(lesson->NextTutorial());
}

// The first rod lies on the jetty of the first island; elsewhere that lesson waits.
static bool CanBeDoneHere(const Tutorial& lesson) {
    return !lesson.AsksForRod() || OnlineIslandManager::CurIsland() == 0;
}

bool TutorialManager::IsShowing(const Tutorial* lesson) {
    return lesson && Current() == lesson && CanBeDoneHere(*lesson) && !GameFramework::UIManager::Front();
}

void TutorialManager::OnFrame() {
    if (ClientSettings::CheatsEnabled && RawInput::WentDown("comma"))
        _isHiddenByDeveloper = !_isHiddenByDeveloper;
    bool isShown = !_isHiddenByDeveloper && (!_current || IsShowing(_current));
    if (std::exchange(_isShown, isShown) != isShown) _tutorialHolder->SetAlpha(isShown ? 1 : 0);
}

void TutorialGuideArrow::OnFrame() {
    _arrow->SetActive(TutorialManager::IsShowing(_tutorial) &&
                      (!_isForFingers || RawInput::Style() == InputStyle::Touch));
}
