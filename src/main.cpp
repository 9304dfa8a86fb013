#include "core/SaveManager.h"
#include "engine/app/App.h"
#include "engine/core/World.h"
#include "engine/data/Cache.h"
#include "engine/sound/Mixer.h"

int main() {
    TidyCache();
    World world;
    Mixer::OpenDevice();
    App::Start({.title = "Five Islands", .scene = "Boot"});
    App::Run();
    SaveManager::OnQuit(); // somebody may simply have closed the window
}
