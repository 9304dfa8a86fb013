#pragma once
#include "engine/media/Image.h"

// What the window shows, after a frame has been drawn and before it is presented. Empty without a window.
Image TakeScreenshot();
// From now on pictures are only drawn when somebody takes one. Scripts run faster that way.
void DrawOnlyForScreenshots();
// The texture that a camera has drawn into.
class Texture;
Image ReadPixels(Texture& target);

// Waits until the device has finished drawing, for measuring.
void FinishDrawing();
