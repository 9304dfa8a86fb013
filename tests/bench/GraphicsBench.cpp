#include "engine/core/World.h"
#include "engine/graphics/Screenshot.h"
#include "engine/platform/Window.h"
#include "engine/scene/Frame.h"
#include "gallery/Gallery.h"
#include <benchmark/benchmark.h>

// At most 33 ms on 8 cores, drawn without a graphics card.
static void GalleryFrame(benchmark::State& state) {
    World world;
    if (!Window::OpenHidden(1280, 720)) return state.SkipWithError("no OpenGL ES 3");
    Gallery::Build();
    Gallery::LookFrom(static_cast<int>(state.range(0)));
    for (int i = 0; i < 10; i++) FrameLoop::Run(1 / 30.0f);
    for (auto _ : state) {
        FrameLoop::Run(1 / 30.0f);
        FinishDrawing();
    }
}
BENCHMARK(GalleryFrame)->DenseRange(0, Gallery::Views - 1)->Unit(benchmark::kMillisecond)->UseRealTime();
