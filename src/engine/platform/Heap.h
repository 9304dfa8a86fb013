#pragma once

// Keeps the heap as pictures need it: in each frame they take and free large blocks. Call this before a window opens.
void KeepHeapReady();
