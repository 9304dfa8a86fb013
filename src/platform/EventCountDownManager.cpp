#include "platform/EventCountDownManager.h"
#include "GameFramework/TimeUtils.h"
#include "engine/core/Log.h"
#include "engine/storage/Preferences.h"
#include "engine/ui/Label.h"
#include <charconv>
#include <ctime>

FIELDS(CountDownEvent, eventType, countdownDuration, countdownText, redPoint)
FIELDS(EventCountDownManager, events)

static std::string EventKey(EventType type) { return "EventCountdown_" + EnumName(type); }

static int64_t StoredEnd(EventType type) {
    int64_t end = 0;
    std::string text = Preferences::GetString(EventKey(type));
    std::from_chars(text.data(), text.data() + text.size(), end);
    return end;
}

static void StoreEnd(EventType type, int64_t end) {
    Preferences::SetString(EventKey(type), std::to_string(end));
    Preferences::Save();
}

bool EventCountDownManager::CanExecute(EventType type) { return StoredEnd(type) <= std::time(nullptr); }

void EventCountDownManager::OnStart() {
    for (CountDownEvent& event : events) AddCountDown(event, false);
    _countDown = CountDown();
}

void EventCountDownManager::StartCountDown(EventType type) {
    for (CountDownEvent& event : events)
        if (event.eventType == type) AddCountDown(event, true);
}

void EventCountDownManager::AddCountDown(CountDownEvent& event, bool isAdd) {
    if (event.redPoint) event.redPoint->SetActive(false);
    int64_t latestEnd = std::time(nullptr) + event.countdownDuration;
    event.end = StoredEnd(event.eventType);
    bool isNew = !Preferences::Has(EventKey(event.eventType));
    // The end can be too far in the future if the device's clock was wrong when the time started.
    if (isNew || isAdd || event.end > latestEnd) StoreEnd(event.eventType, event.end = latestEnd);
    Show(event);
}

Routine EventCountDownManager::CountDown() {
    while (true) {
        co_await Seconds{1};
        for (CountDownEvent& event : events)
            if (event.end > 0) Show(event);
    }
}

void EventCountDownManager::Show(CountDownEvent& event) {
    int64_t left = event.end - std::time(nullptr);
    std::string clock = GameFramework::TimeUtils::FormatElapsedSeconds(static_cast<double>(left));
    if (event.countdownText) event.countdownText->SetText(left > 0 ? clock.substr(left < 3600 ? 3 : 0) : "");
    if (left > 0) return;
    if (event.end > 0) LogInfo("活动 {} 的倒计时结束！", EnumName(event.eventType));
    StoreEnd(event.eventType, event.end = 0);
    if (event.redPoint) event.redPoint->SetActive(true);
}
