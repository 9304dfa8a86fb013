#include "platform/EventCountDownManager.h"
#include "GameFramework/TimeUtils.h"
#include "engine/storage/Preferences.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "platform/IAPManager.h"
#include "platform/IAPMoneyManager.h"
#include "texts/LocalizationManager.h"
#include <charconv>
#include <ctime>

FIELDS(EventCountDownManager, countdownDuration, _button, countdownText, redPoint)

static constexpr std::string_view EndKey = "EventCountdown_LuckyWheel", Gift = "pay1";

static int64_t SecondsLeft() {
    int64_t end = 0;
    std::string text = Preferences::GetString(EndKey);
    std::from_chars(text.data(), text.data() + text.size(), end);
    return std::max<int64_t>(end - std::time(nullptr), 0);
}

bool EventCountDownManager::CanExecute() { return SecondsLeft() == 0; }

void EventCountDownManager::OnCreate() {
    // Nobody waits longer than that, whatever the clock once said.
    if (SecondsLeft() > countdownDuration) StartCountDown();
    _button->OnClicked.Add(this, &EventCountDownManager::Take);
}

void EventCountDownManager::StartCountDown() const {
    Preferences::SetString(EndKey, std::to_string(std::time(nullptr) + countdownDuration));
    Preferences::Save();
}

void EventCountDownManager::OnFrame() {
    int64_t left = SecondsLeft();
    if (std::exchange(_shownSeconds, left) == left) return;
    redPoint->SetActive(left == 0);
    _button->SetInteractable(left == 0);
    std::string clock = GameFramework::TimeUtils::FormatElapsedSeconds(static_cast<double>(left));
    countdownText->SetText(left == 0 ? LocalizationManager::Text("TakeGift")
                                     : clock.substr(left < 3600 ? 3 : 0));
}

void EventCountDownManager::Take() {
    if (!CanExecute()) return;
    StartCountDown();
    IAPMoneyManager::UpdateReward(*IAPManager::GetPayItemSO(Gift));
}
