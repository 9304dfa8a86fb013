/*
 * Turns durations and moments into text. FormatTimeTip picks the shortest wording that is still
 * clear, from today and yesterday through the weekdays of this week to a date, and takes its words
 * from LocalizationManager.
 */
#include "GameFramework/TimeUtils.h"
#include "engine/core/Format.h"
#include "texts/LocalizationManager.h"
#include <algorithm>

namespace GameFramework {

std::string TimeUtils::FormatElapsedSeconds(double seconds) {
    // Negative input counts as 0 and fractions are cut off: 3725.9 becomes 3725, which gives
    // 01:02:05. Hours go on past 24.
    auto whole = static_cast<int64_t>(std::max(seconds, 0.0));
    return Format("{:D2}:{:D2}:{:D2}", whole / 3600, whole / 60 % 60, whole % 60);
}

static std::tm LocalTime(std::time_t time) {
    std::tm local{};
    localtime_r(&time, &local);
    return local;
}

static std::string Written(const char* pattern, const std::tm& time) {
    char text[64];
    // strftime returns 0 if the text and its end mark don't fit into the 64 bytes; the result is
    // then empty.
    return {text, std::strftime(text, sizeof text, pattern, &time)};
}

std::string TimeUtils::FormatLocal(const char* pattern, std::time_t time) {
    return Written(pattern, LocalTime(time));
}

std::string TimeUtils::FormatUtc(const char* pattern, std::time_t time) {
    std::tm utc{};
    return Written(pattern, *gmtime_r(&time, &utc));
}

std::string TimeUtils::FormatTimeTip(int64_t timestampMs) {
    std::tm then = LocalTime(static_cast<std::time_t>(timestampMs / 1000)),
            today = LocalTime(std::time(nullptr));
    std::string clock = Format(" {:D2}:{:D2}", then.tm_hour, then.tm_min);
    auto isDaysAgo = [&](int days) {
        std::tm day = today;
        // May become 0 or less; mktime turns that into a day of the month before and sets tm_yday
        // and tm_year to match.
        day.tm_mday -= days;
        day.tm_hour = 12; // noon, so that a change to summer time can't change the day
        std::mktime(&day);
        return day.tm_year == then.tm_year && day.tm_yday == then.tm_yday;
    };
    if (isDaysAgo(0)) return LocalizationManager::Text("Today") + clock;
    if (isDaysAgo(1)) return LocalizationManager::Text("Yesterday") + clock;
    // Sunday is 0 in tm_wday, so this starts with the days since Monday: on a Thursday (4 + 6) % 7
    // = 3, and the loop tries Monday and Tuesday.
    for (int days = (today.tm_wday + 6) % 7; days > 1; days--) // weeks begin on Monday
        if (isDaysAgo(days)) return LocalizationManager::Text(Format("Weekday{}", then.tm_wday)) + clock;
    // Moments from tomorrow on get here too, as only today and earlier days are tried above.
    std::string date =
        Format(LocalizationManager::Text("MonthAndDay"), then.tm_mon + 1, then.tm_mday) + clock;
    return then.tm_year == today.tm_year
               ? date
               : Format(LocalizationManager::Text("YearAnd"), then.tm_year + 1900, date);
}

} // namespace GameFramework
