#include "engine/platform/Heap.h"
#include "engine/scene/Frame.h"
#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

static uintptr_t used = 0; // all pages of the heap below this address have been used; 0 without pictures

static uintptr_t HeapEnd() { return reinterpret_cast<uintptr_t>(sbrk(0)); }

void KeepHeapReady() {
    // Without a graphics card, the processor draws, and needs large blocks of memory in each frame. Keeping freed
    // memory is much faster then.
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 512 << 20);
    mallopt(M_TOP_PAD, 4 << 20);
    used = HeapEnd();
}

// The first use of each page of memory interrupts the program, which takes 10 µs on some machines. So the heap always
// has a large free piece whose pages have all been used.
static FramePart ready(FramePhase::Events, [] {
    static constexpr size_t Ready = 12 << 20, Page = 4096;
    if (used == 0) return;
    void* volatile piece = std::malloc(Ready); // makes the heap longer if it has no such piece
    std::free(piece);
    uintptr_t end = HeapEnd();
    used = std::min(used, end) / Page * Page;
    if (used < end) madvise(reinterpret_cast<void*>(used), end - used, MADV_POPULATE_WRITE);
    used = end;
});
