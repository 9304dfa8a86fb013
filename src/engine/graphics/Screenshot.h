#pragma once
#include "engine/media/Image.h"

// What the window shows, after a frame has been drawn and before it is presented. Empty without a window.
Image TakeScreenshot();
// Leaves the window as it is in all other frames: for scripts, which look only now and then.
void DrawOnlyForScreenshots();
// What a camera has drawn.
class Texture;
Image ReadPixels(Texture& target);

// Waits until the device has done all it was told, for measuring.
void FinishDrawing();
