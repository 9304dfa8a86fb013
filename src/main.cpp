#include "core/SaveManager.h"
#include "engine/app/App.h"
#include "engine/core/World.h"

int main() {
    World world;
    App::Start({.title = "Five Islands", .scene = "Boot"});
    App::Run();
    SaveManager::OnQuit(); // somebody may simply have closed the window
}
