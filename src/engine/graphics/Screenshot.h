#pragma once
#include "engine/media/Image.h"

// What the window shows, after a frame has been drawn and before it is presented. Empty without a window.
Image TakeScreenshot();
// What a camera has drawn.
class Texture;
Image ReadPixels(Texture& target);

// Waits until the device has done all it was told, for measuring.
void FinishDrawing();
