#include "engine/graphics/PixelFrame.h"

static constexpr int Samples = 4;

static void MakeTexture(GpuObject& texture, GLenum format, int width, int height, GLenum filter) {
    texture.Make();
    Gpu::EditTexture(texture.Id());
    glTexStorage2D(GL_TEXTURE_2D, 1, format, width, height);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, static_cast<GLint>(filter));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, static_cast<GLint>(filter));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

static void MakeBuffer(GpuObject& buffer, GLenum format, int width, int height, int samples) {
    buffer.Make();
    glBindRenderbuffer(GL_RENDERBUFFER, buffer.Id());
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
}

void PixelFrame::Resize(int width, int height, bool isSampled) {
    if (_frame.Exists() && width == _width && height == _height && isSampled == _isSampled) return;
    _width = width;
    _height = height;
    _isSampled = isSampled;
    MakeTexture(_color, GL_RGBA8, width, height, GL_LINEAR);
    _masking.Drop(); // made when it is needed
    MakeTexture(_keptDepth, GL_DEPTH_COMPONENT24, width, height, GL_NEAREST);
    MakeBuffer(_depth, GL_DEPTH_COMPONENT24, width, height, isSampled ? Samples : 0);
    if (isSampled) MakeBuffer(_samples, GL_RGBA8, width, height, Samples);

    _frame.Make();
    glBindFramebuffer(GL_FRAMEBUFFER, _frame.Id());
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, _depth.Id());
    if (isSampled)
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _samples.Id());
    else
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _color.Id(), 0);

    _kept.Make();
    glBindFramebuffer(GL_FRAMEBUFFER, _kept.Id());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _keptDepth.Id(), 0);
    if (isSampled)
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _color.Id(), 0);
}

void PixelFrame::DrawInto() const { Gpu::SetTarget(_frame.Id(), 0, 0, _width, _height); }

static void Copy(GLuint from, GLuint to, int width, int height, GLbitfield what) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, what, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, from);
}

void PixelFrame::KeepDepth() { Copy(_frame.Id(), _kept.Id(), _width, _height, GL_DEPTH_BUFFER_BIT); }

void PixelFrame::KeepColor() {
    if (_isSampled) Copy(_frame.Id(), _kept.Id(), _width, _height, GL_COLOR_BUFFER_BIT);
}

void PixelFrame::DrawIntoMask() {
    if (!_masking.Exists()) {
        MakeTexture(_mask, GL_R8, _width, _height, GL_LINEAR);
        _masking.Make();
        glBindFramebuffer(GL_FRAMEBUFFER, _masking.Id());
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _mask.Id(), 0);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _keptDepth.Id(), 0);
    }
    Gpu::SetTarget(_masking.Id(), 0, 0, _width, _height);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
}
