#include "economy/DailyTaskManager.h"
#include "GameFramework/TimeUtils.h"
#include "engine/core/World.h"
#include "engine/data/MapValue.h"
#include "engine/data/Record.h"
#include "engine/storage/Preferences.h"

static constexpr std::string_view TaskDataKey = "DailyTaskData";
static constexpr int AdsMaxCount = 500, DeliveryAdsMaxCount = 3;

namespace {
struct TaskData {
    RECORD(TaskData)
    std::string date; // that the counts belong to
    std::map<std::string, int> taskCounts;
};
} // namespace
FIELDS(TaskData, date, taskCounts)

static Static<TaskData> stored([] {
    TaskData data;
    Json json;
    std::string text = Preferences::GetString(TaskDataKey);
    ReadContext context("DailyTaskData", false);
    if (!text.empty() && Json::Parse(text, json).empty()) ValueTraits<TaskData>::Read(data, json, context);
    return data;
});

static TaskData& TodaysData() {
    if (std::string today = GameFramework::TimeUtils::FormatLocal("%F"); stored->date != today)
        stored = TaskData{.date = today};
    return *stored;
}

int DailyTaskManager::GetTaskCount(std::string_view taskKey) {
    const auto& counts = TodaysData().taskCounts;
    auto count = counts.find(std::string(taskKey));
    return count == counts.end() ? 0 : count->second;
}

bool DailyTaskManager::CanExecutions(std::string_view taskKey) {
    return GetTaskCount(taskKey) < (taskKey == DeliveryAdsKey ? DeliveryAdsMaxCount : AdsMaxCount);
}

void DailyTaskManager::AddTaskCount(std::string_view taskKey) {
    TaskData& data = TodaysData();
    data.taskCounts[std::string(taskKey)]++;
    JsonWriter writer;
    ValueTraits<TaskData>::Write(data, writer);
    Preferences::SetString(TaskDataKey, writer.Take());
    Preferences::Save();
}
