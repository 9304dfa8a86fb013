#pragma once
#include <string_view>

// Counts how often the player has done a task today. The day changes at midnight, by the device's clock.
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
