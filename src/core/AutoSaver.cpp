#include "core/AutoSaver.h"
#include "core/SaveManager.h"

FIELDS(AutoSaver, _interval)

Routine AutoSaver::Work() {
    while (true) {
        co_await Seconds{_interval};
        SaveManager::SaveServer(true);
        SaveManager::SaveLocal();
    }
}
