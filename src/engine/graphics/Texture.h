#pragma once
#include "engine/data/Asset.h"
#include "engine/media/Image.h"

class GpuObject;

// A picture for materials and screens: from a file like GuideUI/Icons.svg, from pixels, or from a camera.
// Reaches the graphics device when it is first drawn; may be made on any thread.
class Texture : public Asset {
public:
    static const AssetKind Kind;

    explicit Texture(Image pixels);
    // One byte a texel, which shaders read as red. The texels must stay as long as the texture does.
    Texture(const uint8_t* texels, int width, int height);
    // An empty texture for a camera to draw into.
    Texture(int width, int height);
    ~Texture() override;

    int Width() const { return _width; }
    int Height() const { return _height; }

    // Call this after texels in this area have changed.
    void Refresh(int x, int y, int width, int height);
    // Resizes a camera's target, which is empty until the camera draws again.
    void Resize(int width, int height);

    // For code that draws: the device's number of the texture, and the framebuffer of a target. The first call of Frame
    // changes which framebuffer is in use.
    uint32_t Id();
    uint32_t Frame();

    // Sends a part of the textures that were loaded but not drawn yet, so that no frame has to send a large one whole.
    static void SendAhead();

    static Texture& White();
    // Patterns that repeat beyond their edges: clouds, other clouds, and cells like light in shallow water.
    static Texture& Patterns();

private:
    struct Area {
        int x = 0, y = 0, width = 0, height = 0;
    };
    bool Send(int& pixels);
    void Make();

    int _width, _height;
    std::vector<Image> _levels; // each half as large as the one before
    const uint8_t* _texels = nullptr;
    bool _isTarget = false, _isStale = true;
    size_t _sentLevels = 0; // that are on the device
    int _sentRows = 0;      // of the next level
    std::vector<Area> _changed;
    std::unique_ptr<GpuObject> _texture, _frame;
};
