#pragma once
// The graphics device. For the sources of this folder only, and on the main thread only.

#include "engine/platform/Window.h"
#include <GLES3/gl3.h>

// Something that lives on the device: made at first use, and made anew on another device when the first one is lost.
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
    // Before anything is drawn in a frame: others may have changed settings since.
    static void Begin();
    // Logs what the device complained about, which is always a mistake of ours. Waits for the device.
    static void Check();

    static void UseProgram(GLuint program);
    static void UseVertices(GLuint vertexArray);
    static void UseTexture(int unit, GLuint texture, bool repeats = false);
    // For calls that change a texture.
    static void EditTexture(GLuint texture);
    static void SetBlend(Blend blend);
    static void SetDepth(bool test, bool write);
    // Draws the front sides of triangles, or both.
    static void SetTwoSided(bool twoSided);
    // Of the target, from the lower left corner.
    static void SetTarget(GLuint framebuffer, int x, int y, int width, int height);
};
