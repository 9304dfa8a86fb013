#pragma once
#include <cstdint>
#include <ctime>
#include <string>

namespace GameFramework {

class TimeUtils {
public:
    static std::string FormatElapsedSeconds(double seconds); // "01:02:05"
    // Tells a moment, in milliseconds since 1970, as people say it today: "昨天 08:05".
    static std::string FormatTimeTip(int64_t timestampMs);
    // Takes the patterns of strftime: "%F" gives "2026-12-23".
    static std::string FormatLocal(const char* pattern, std::time_t time = std::time(nullptr));
    static std::string FormatUtc(const char* pattern, std::time_t time = std::time(nullptr));
};

} // namespace GameFramework
