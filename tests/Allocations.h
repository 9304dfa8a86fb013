#pragma once
#include <cstddef>

// How often this thread has asked for memory; for tests that something doesn't.
size_t CountAllocations();
