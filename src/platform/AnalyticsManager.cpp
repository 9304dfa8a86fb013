#include "platform/AnalyticsManager.h"
#include "engine/core/Log.h"
#include "engine/storage/DataFolder.h"
#include "platform/ChannelSDKManager.h"
#include <ctime>
#include <optional>

static constexpr std::string_view File = "Analytics.txt";
static constexpr size_t LongestFile = 100'000; // bytes; from then on the older half goes

static std::string Now() {
    std::time_t now = std::time(nullptr);
    std::tm utc{};
    char text[32];
    return {text, std::strftime(text, sizeof text, "%FT%TZ", gmtime_r(&now, &utc))};
}

static Static<std::optional<std::string>> events; // the file's content

// An event that can't be stored is no trouble for the player.
void AnalyticsManager::SendEventInternal(std::string_view eventName) {
    if (eventName.find_first_not_of(' ') == eventName.npos) return;
    try {
        if (!*events) DataFolder::Read(File, (*events).emplace());
        std::string& lines = **events;
        if (lines.size() > LongestFile) lines.erase(0, lines.find('\n', LongestFile / 2) + 1);
        lines += Format("{} {} {}\n", Now(), ChannelSDKManager::uChannel, eventName);
        DataFolder::Write(File, lines, [](const std::string&) {});
    } catch (const std::exception& problem) {
        LogInfo("The event wasn't stored: {}", problem.what());
    }
}
