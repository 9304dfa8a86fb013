#include "platform/AnalyticsManager.h"
#include "GameFramework/TimeUtils.h"
#include "engine/core/Log.h"
#include "engine/storage/DataFolder.h"
#include "platform/ChannelSDKManager.h"
#include <optional>

static constexpr std::string_view File = "Analytics.txt";
static constexpr size_t LongestFile = 100'000; // bytes; a longer file loses its older half

static Static<std::optional<std::string>> events; // the file's content

// Catches all errors: a full disk, for example, must not disturb the game.
void AnalyticsManager::SendEventInternal(std::string_view eventName) {
    if (eventName.find_first_not_of(' ') == eventName.npos) return;
    try {
        if (!*events) DataFolder::Read(File, (*events).emplace());
        std::string& lines = **events;
        if (lines.size() > LongestFile) lines.erase(0, lines.find('\n', LongestFile / 2) + 1);
        lines += Format("{} {} {}\n", GameFramework::TimeUtils::FormatUtc("%FT%TZ"),
                        ChannelSDKManager::uChannel, eventName);
        DataFolder::Write(File, lines, [](const std::string&) {});
    } catch (const std::exception& problem) {
        LogInfo("The event wasn't stored: {}", problem.what());
    }
}
