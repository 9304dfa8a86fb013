#include "engine/graphics/Screenshot.h"
#include "engine/graphics/Gpu.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/WorldPainter.h"

static Image Read(GLuint frame, int width, int height) {
    Image image(width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    Gpu::Check();
    return image;
}

void DrawOnlyForScreenshots() { WorldPainter::Get().drawsOnRequest = true; }

Image TakeScreenshot() {
    if (!Window::IsOpen()) return {};
    if (WorldPainter::Get().drawsOnRequest) WorldPainter::Get().DrawWindow();
    return Read(0, Window::Width(), Window::Height());
}

Image ReadPixels(Texture& target) {
    return Window::IsOpen() ? Read(target.Frame(), target.Width(), target.Height()) : Image();
}

void FinishDrawing() {
    if (Window::IsOpen()) glFinish();
}
