#include "core/AutoSaver.h"
#include "core/SaveManager.h"

FIELDS(AutoSaver, _intervalInMinutes)

Routine AutoSaver::Work() {
    while (true) {
        co_await Seconds{60 * std::clamp(_intervalInMinutes, 1.0f, 60.0f)};
        SaveManager::SaveServer(true);
        SaveManager::SaveLocal();
    }
}
