#include "engine/text/TextLayout.h"
#include <benchmark/benchmark.h>

// At most 0.2 ms each.
static void NewChineseGlyph(benchmark::State& bench) {
    const Font& font = *Font::Default();
    uint32_t character = 0x4E00;
    for (auto _ : bench) benchmark::DoNotOptimize(&font.Find(character++));
}
BENCHMARK(NewChineseGlyph)->Unit(benchmark::kMicrosecond)->Iterations(2000);

// At most 20 µs.
static void LayOutThirtyCharacters(benchmark::State& bench) {
    TextLayout layout;
    TextStyle style{.size = 24, .bold = true, .outlineWidth = 0.25f};
    const char* texts[] = {"钓到一条鳗鲡，重 3.5 公斤，值 <color=#ffcc00>$1,250</color>。",
                           "小心礁石！风浪很大，请把船停在 <b>Harbour 2</b> 的码头边。"};
    int i = 0;
    for (auto _ : bench) layout.Set(texts[i++ % 2], style, {300, 100});
}
BENCHMARK(LayOutThirtyCharacters)->Unit(benchmark::kMicrosecond);
