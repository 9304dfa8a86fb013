#include "core/SaveManager.h"
#include "engine/app/App.h"
#include "engine/core/World.h"
#include "engine/data/Cache.h"
#include "engine/sound/Mixer.h"
#include <cstdio>

int main() {
    TidyCache();
    World world;
    Mixer::OpenDevice();
    if (!App::Start({.title = "Five Islands", .scene = "Boot"})) {
        std::fputs("Five Islands needs a screen and OpenGL ES 3. The line above says which is missing.\n",
                   stderr);
        return 1;
    }
    do App::Run();
    while (!SaveManager::OnQuit()); // somebody may simply have closed the window
}
