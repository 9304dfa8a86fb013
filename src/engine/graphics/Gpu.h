#pragma once
// The graphics device. For the sources of this folder only, and on the main thread only.

#include "engine/platform/Window.h"
#include <GLES3/gl3.h>

// An object on the graphics device. It is made at its first use, and again if the device is lost.
// May be dropped on any thread.
class GpuObject {
public:
    enum Kind : uint8_t { Buffer, Texture, Renderbuffer, Framebuffer, VertexArray, Sampler, Program };

    explicit GpuObject(Kind kind) : _kind(kind) {}
    GpuObject(GpuObject&& other) noexcept;
    GpuObject& operator=(GpuObject&& other) noexcept;
    ~GpuObject() { Drop(); }

    bool Exists() const { return _device != 0 && _device == Window::Device(); }
    void Make();
    void Drop();
    GLuint Id() const { return _id; }

private:
    Kind _kind;
    GLuint _id = 0;
    uint32_t _device = 0;
};

enum class Blend : uint8_t;

// The device's settings. Knows what they are and changes only what differs.
class Gpu {
public:
    // To be called before anything is drawn in a frame, because libraries may have changed settings since the last one.
    static void Begin();
    // Logs errors of the device, which are always mistakes in our code. Waits for the device.
    static void Check();

    static void UseProgram(GLuint program);
    static void UseVertices(GLuint vertexArray);
    static void UseTexture(int unit, GLuint texture, bool repeats = false);
    // Binds a texture for calls that change it.
    static void EditTexture(GLuint texture);
    // Gives the bound buffer new contents for one frame.
    static void FillBuffer(GLenum target, const void* data, size_t size);
    static void SetBlend(Blend blend);
    static void SetDepth(bool test, bool write);
    // Draws the front sides of triangles, or both.
    static void SetTwoSided(bool twoSided);
    // Tells how many triangles were drawn. Where there is no graphics card, some threads fill triangles with pixels,
    // but they wait for those of a whole pass unless they get some earlier.
    static void HandOver(int triangles);
    // The part of the target to draw into, counted from its lower left corner.
    static void SetTarget(GLuint framebuffer, int x, int y, int width, int height);
    // Some work takes long but can wait, so only one piece of it is done in each frame. True if it is this one's turn.
    static bool TakeTurn();
};
