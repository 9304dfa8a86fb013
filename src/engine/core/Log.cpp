#include "engine/core/Log.h"
#include <cstdio>
#include <mutex>

static std::mutex mutex; // loaders and the sound device log from their own threads
static LogCapture* capture = nullptr;

// Text from outside can't look like further lines, nor steer the terminal.
static std::string ShowingControls(std::string_view text) {
    std::string shown;
    for (char c : text)
        if (auto code = static_cast<unsigned char>(c); code < ' ' || code == 0x7f) {
            static const char* const digits = "0123456789abcdef";
            shown += {'\\', 'x', digits[code >> 4], digits[code & 15]};
        } else {
            shown += c;
        }
    return shown;
}

void WriteLog(LogLevel level, std::string_view text) {
    static const char* const names[] = {"info", "warning", "error"};
    std::lock_guard lock(mutex);
    std::string line = Format("{}: {}\n", names[static_cast<int>(level)], ShowingControls(text));
    if (capture)
        capture->_text += line;
    else
        std::fputs(line.c_str(), stderr);
}

LogCapture::LogCapture() {
    std::lock_guard lock(mutex);
    _outer = capture;
    capture = this;
}

LogCapture::~LogCapture() {
    std::lock_guard lock(mutex);
    capture = _outer;
}
