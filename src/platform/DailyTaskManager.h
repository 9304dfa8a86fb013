#pragma once
#include <string_view>

// Counts how often a task was done today, by the device's calendar:
//     if (!DailyTaskManager::CanExecutions(DailyTaskManager::DeliveryAdsKey)) return;
//     DailyTaskManager::AddTaskCount(DailyTaskManager::DeliveryAdsKey);
class DailyTaskManager {
public:
    static constexpr std::string_view DeliveryAdsKey = "DeliveryAdsKey"; // the only task that has a limit
    static constexpr int DeliveryAdsMaxCount = 3;

    static bool CanExecutions(std::string_view taskKey); // false for tasks without a limit
    static int GetTaskCount(std::string_view taskKey);
    static void AddTaskCount(std::string_view taskKey);
};
