#pragma once
#include <cstdint>
#include <string>

namespace GameFramework {

class TimeUtils {
public:
    static std::string FormatElapsedSeconds(double seconds); // "01:02:05"
    // Of a moment in milliseconds since 1970, as one would say it today: "昨天 08:05".
    static std::string FormatTimeTip(int64_t timestampMs);
};

} // namespace GameFramework
