#include "engine/graphics/ScreenLayer.h"
#include "engine/graphics/WorldPainter.h"

static std::vector<void (*)(DrawList&)>& Layers() {
    static std::vector<void (*)(DrawList&)> layers;
    return layers;
}

ScreenLayer::ScreenLayer(void (*draw)(DrawList&)) { Layers().push_back(draw); }

void WorldPainter::FillScreens(int width, int height) {
    _screens.Begin(View::OfPixels(width, height), true);
    for (auto draw : Layers()) draw(_screens);
    _screens.Finish();
}

void WorldPainter::DrawScreens(int width, int height) {
    _blocks.Clear();
    FrameBlock block{};
    block.toClip = _screens.GetView().toClip;
    block.pixels = {static_cast<float>(width), static_cast<float>(height), 0, 0};
    int screens = _blocks.Add(block);
    DrawList::Upload();
    _blocks.Upload();
    _blocks.Use(screens);
    Gpu::SetDepth(false, false);
    _screens.Draw(DrawList::All);
}
