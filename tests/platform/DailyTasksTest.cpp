#include "engine/storage/Preferences.h"
#include "engine/ui/Label.h"
#include "platform/DailyTaskManager.h"
#include "platform/EventCountDownManager.h"
#include "support/GameWorld.h"
#include <gmock/gmock.h>
#include <gtest/gtest.h>

TEST(DailyTaskManager, AllowsThreeDeliveriesADay) {
    GameWorld game;
    constexpr auto Task = DailyTaskManager::DeliveryAdsKey;
    for (int i = 0; i < 3; i++) {
        EXPECT_TRUE(DailyTaskManager::CanExecutions(Task));
        DailyTaskManager::AddTaskCount(Task);
    }
    EXPECT_FALSE(DailyTaskManager::CanExecutions(Task));
    EXPECT_FALSE(DailyTaskManager::CanExecutions("another"));
    Preferences::SetString("DailyTaskData", R"({"date": "2020-01-01", "taskCounts": {"DeliveryAdsKey": 3}})");
    EXPECT_EQ(DailyTaskManager::GetTaskCount(Task), 0);
}

TEST(EventCountDownManager, ShowsTheTimeLeftAndEndsWithARedPoint) {
    static constexpr const char* Key = "EventCountdown_LuckyWheel";
    int64_t now = std::time(nullptr);
    struct {
        std::string stored; // empty: the countdown was never started
        const char *text, *later;
    } cases[] = {
        {"", "25:01:01", "25:01:00"},
        {std::to_string(now + 3600), "01:00:00", "59:59"},
        {std::to_string(now + 999999), "25:01:01", "25:01:00"}, // stored while the device's clock was wrong
        {std::to_string(now - 5), "", ""},
        {"0", "", ""},
    };
    for (const auto& [stored, text, later] : cases) {
        GameWorld game;
        if (!stored.empty()) Preferences::SetString(Key, stored);
        Object* screen = Object::Create("Events");
        auto* label = Object::Create("Text", screen)->Add<Label>();
        Object* redPoint = Object::Create("Red point", screen);
        auto* manager = screen->Add<EventCountDownManager>();
        *EventCountDownManager::TypeInfo.FindField("events")->As<std::vector<CountDownEvent>>(manager) = {
            {EventType::LuckyWheel, 90061, label, redPoint}};
        game.Run(0.1f);
        EXPECT_THAT(label->Text(), testing::AnyOf(text, later)) << stored;
        EXPECT_EQ(redPoint->IsActive(), !*text) << stored;
        EXPECT_EQ(EventCountDownManager::CanExecute(EventType::LuckyWheel), !*text) << stored;
        manager->StartCountDown(EventType::LuckyWheel);
        EXPECT_FALSE(redPoint->IsActive());
        EXPECT_FALSE(EventCountDownManager::CanExecute(EventType::LuckyWheel));
    }
}
