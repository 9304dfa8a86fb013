#include "engine/app/App.h"
#include "engine/core/World.h"

int main() {
    World world;
    App::Start({.title = "Five Islands", .scene = "Game"});
    App::Run();
}
