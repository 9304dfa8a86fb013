#pragma once
#include <string_view>

// What may be done only so often a day, and how often it was done today.
//     if (!DailyTaskManager::CanExecutions(DailyTaskManager::DeliveryAdsKey)) return;
class DailyTaskManager {
public:
    static constexpr std::string_view AdsKey = "AdsKey"; // all ads
    static constexpr std::string_view DeliveryAdsKey =
        "DeliveryAdsKey"; // those that pay for what a shop or machine has

    static bool CanExecutions(std::string_view taskKey);
    static int GetTaskCount(std::string_view taskKey);
    static void AddTaskCount(std::string_view taskKey);
};
