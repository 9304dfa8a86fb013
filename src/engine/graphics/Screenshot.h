#pragma once
#include "engine/media/Image.h"

class Texture;

// The picture in the window. Call this after a frame has been drawn and before it is presented. Empty without a window.
Image TakeScreenshot();
// From now on, frames are only drawn for screenshots. Scripts run faster that way.
void DrawOnlyForScreenshots();
// What a camera has drawn into its target.
Image ReadPixels(Texture& target);

// Waits until the device has finished drawing, for measuring.
void FinishDrawing();
