#include "engine/core/Log.h"
#include <cstdio>
#include <mutex>

static std::mutex mutex; // loaders and the sound device log from their own threads
static LogCapture* capture = nullptr;

void WriteLog(LogLevel level, std::string_view text) {
    static const char* const names[] = {"info", "warning", "error"};
    std::lock_guard lock(mutex);
    std::string line = Format("{}: {}\n", names[static_cast<int>(level)], text);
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
