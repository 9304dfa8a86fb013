#pragma once
#include "engine/core/Format.h"

// Messages for the people who read the log. Say what to do about a problem where that isn't obvious.
enum class LogLevel { Info, Warning, Error };

void WriteLog(LogLevel level, std::string_view text);

template<class... Values> void LogInfo(std::string_view pattern, const Values&... values) {
    WriteLog(LogLevel::Info, Format(pattern, values...));
}
template<class... Values> void LogWarning(std::string_view pattern, const Values&... values) {
    WriteLog(LogLevel::Warning, Format(pattern, values...));
}
template<class... Values> void LogError(std::string_view pattern, const Values&... values) {
    WriteLog(LogLevel::Error, Format(pattern, values...));
}

// While a LogCapture exists, it gets all log lines instead of the standard error stream.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;

    const std::string& Text() const { return _text; }
    bool Contains(std::string_view part) const { return _text.find(part) != std::string::npos; }

private:
    friend void WriteLog(LogLevel, std::string_view);
    std::string _text;
    LogCapture* _outer;
};
