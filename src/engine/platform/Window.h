#pragma once
#include "engine/data/Value.h"
#include <string>
#include <vector>

ENUM(WindowMode, Borderless, Windowed, FullScreen)

// The window of the running game with a device that draws into it. Without one everything else works too, but nothing is
// seen; so does a second game of the same process, for there is only one window.
class Window {
public:
    // False when there is no screen or no OpenGL ES 3; the log says which.
    static bool Open(const std::string& title, int width, int height);
    // A picture that is drawn but shown nowhere, for scripts and tests.
    static bool OpenHidden(int width, int height);
    static void Close();
    static bool IsOpen();
    // Another number for each device: what was made on one is lost with it. 0 without a window.
    static uint32_t Device();

    // In pixels; a usual size without a window.
    static int Width();
    static int Height();
    static void Resize(int width, int height);

    static WindowMode Mode();
    static void SetMode(WindowMode mode);
    struct Resolution {
        int width = 0, height = 0;
        bool operator==(const Resolution&) const = default;
    };
    // What the screen can do, each once, in its order; none when hidden.
    static std::vector<Resolution> Resolutions();

    // Frames a second; 0 for as many as possible.
    static int FrameRate();
    static void SetFrameRate(int perSecond);
    // Shows what was drawn and waits until the next frame is due. Steady runs never wait.
    static void Present();

private:
    static bool Open(const std::string& title, int width, int height, bool isHidden);
};
