#pragma once
#include <cstddef>

// How often this thread has allocated memory, for tests that some code allocates none.
size_t CountAllocations();
