// Draws the gallery, to be looked at:  gallery OUT.png [VIEW] [WIDTH HEIGHT]
#include "gallery/Gallery.h"
#include "engine/core/World.h"
#include "engine/graphics/Screenshot.h"
#include "engine/platform/Window.h"
#include "engine/scene/Frame.h"
#include <cstdio>
#include <cstdlib>

int main(int count, char** arguments) {
    if (count < 2) {
        std::puts("gallery OUT.png [VIEW] [WIDTH HEIGHT]");
        return 1;
    }
    int width = count > 4 ? std::atoi(arguments[3]) : 1280,
        height = count > 4 ? std::atoi(arguments[4]) : 720;
    World world;
    if (!Window::OpenHidden(width, height)) return 1;
    Gallery::Build();
    Gallery::LookFrom(count > 2 ? std::atoi(arguments[2]) : 0);
    for (int i = 0; i < 60; i++) FrameLoop::Run(1 / 30.0f);
    return TakeScreenshot().SavePng(arguments[1]) ? 0 : 1;
}
