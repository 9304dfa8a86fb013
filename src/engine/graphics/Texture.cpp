#include "engine/graphics/Texture.h"
#include "engine/graphics/Gpu.h"
#include "engine/math/Math.h"
#include "engine/recipes/Noise.h"
#include "engine/recipes/Recipes.h"

static constexpr int PatternSize = 256;

static std::unique_ptr<Asset> LoadTexture(const AssetFile& file) {
    Image image;
    return BuildImage(file, image) ? std::make_unique<Texture>(std::move(image)) : nullptr;
}

const AssetKind Texture::Kind{".svg", LoadTexture};

Texture::Texture(Image pixels) : Texture(pixels.width, pixels.height) {
    _isTarget = false;
    _pixels = std::move(pixels);
}

Texture::Texture(const uint8_t* texels, int width, int height) : Texture(width, height) {
    _isTarget = false;
    _texels = texels;
}

Texture::Texture(int width, int height)
    : _width(width), _height(height), _isTarget(true),
      _texture(std::make_unique<GpuObject>(GpuObject::Texture)),
      _depth(std::make_unique<GpuObject>(GpuObject::Renderbuffer)),
      _frame(std::make_unique<GpuObject>(GpuObject::Framebuffer)) {}

Texture::~Texture() = default;

void Texture::Refresh(int x, int y, int width, int height) {
    if (width > 0 && height > 0) _changed.push_back({x, y, width, height});
}

void Texture::Resize(int width, int height) {
    _isStale |= width != _width || height != _height;
    _width = width;
    _height = height;
}

uint32_t Texture::Id() {
    if (_isStale || !_texture->Exists()) {
        Upload();
    } else if (!_changed.empty()) {
        Gpu::EditTexture(_texture->Id());
        glPixelStorei(GL_UNPACK_ROW_LENGTH, _width);
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        for (const Area& area : _changed)
            glTexSubImage2D(GL_TEXTURE_2D, 0, area.x, area.y, area.width, area.height, GL_RED,
                            GL_UNSIGNED_BYTE, _texels + ptrdiff_t{area.y} * _width + area.x);
        glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
    }
    _changed.clear();
    return _texture->Id();
}

void Texture::Upload() {
    _isStale = false;
    _texture->Make();
    Gpu::EditTexture(_texture->Id());
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    if (_texels)
        glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, _width, _height, 0, GL_RED, GL_UNSIGNED_BYTE, _texels);
    else
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, _width, _height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     _isTarget ? nullptr : _pixels.pixels.data());
    bool hasSmaller = !_texels && !_isTarget;
    if (hasSmaller) {
        glGenerateMipmap(GL_TEXTURE_2D);
    }
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, hasSmaller ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    if (_isTarget) MakeFrame();
}

// May happen in the middle of a picture, which then goes on.
void Texture::MakeFrame() {
    GLint current = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &current);
    _depth->Make();
    glBindRenderbuffer(GL_RENDERBUFFER, _depth->Id());
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, _width, _height);
    _frame->Make();
    glBindFramebuffer(GL_FRAMEBUFFER, _frame->Id());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _texture->Id(), 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, _depth->Id());
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(current));
}

uint32_t Texture::Frame() {
    Id();
    return _frame->Id();
}

// ---- Built in

Texture& Texture::White() {
    static Texture texture([] {
        Image image(1, 1);
        image.At(0, 0) = {255, 255, 255, 255};
        return image;
    }());
    return texture;
}

// Soft hills on a grid with this many cells on each side. The pattern repeats beyond its edges.
static float Hills(Vec2 at, int cells, uint32_t seed) {
    at = at * static_cast<float>(cells);
    int x = ToInt(at.x), y = ToInt(at.y);
    Vec2 t{SmoothStep(at.x - static_cast<float>(x)), SmoothStep(at.y - static_cast<float>(y))};
    auto cell = [&](int dx, int dy) { return CellNoise((x + dx) % cells, (y + dy) % cells, 0, seed); };
    return LerpUnclamped(LerpUnclamped(cell(0, 0), cell(1, 0), t.x),
                         LerpUnclamped(cell(0, 1), cell(1, 1), t.x), t.y);
}

static float CloudAt(Vec2 at, uint32_t seed) {
    float sum = 0, height = 0.53f;
    for (int cells = 4; cells <= 32; cells *= 2, height /= 2) sum += Hills(at, cells, seed++) * height;
    return sum;
}

// How near the border between two cells is: 1 on it.
static float CellBorder(Vec2 at, int cells) {
    at = at * static_cast<float>(cells);
    int x = ToInt(at.x), y = ToInt(at.y);
    float nearest = 9, second = 9;
    for (int dy = -1; dy <= 1; dy++)
        for (int dx = -1; dx <= 1; dx++) {
            int cx = (x + dx + cells) % cells, cy = (y + dy + cells) % cells;
            Vec2 middle{static_cast<float>(x + dx) + CellNoise(cx, cy, 1, 5),
                        static_cast<float>(y + dy) + CellNoise(cx, cy, 2, 5)};
            float distance = Distance(at, middle);
            second = std::min(second, std::max(nearest, distance));
            nearest = std::min(nearest, distance);
        }
    return 1 - Clamp01((second - nearest) * 2);
}

Texture& Texture::Patterns() {
    static Texture texture([] {
        Image image(PatternSize, PatternSize);
        for (int y = 0; y < PatternSize; y++)
            for (int x = 0; x < PatternSize; x++) {
                Vec2 at = Vec2{static_cast<float>(x), static_cast<float>(y)} / PatternSize;
                image.At(x, y) = ToPixel({CloudAt(at, 11), CloudAt(at, 47), CellBorder(at, 8), 1});
            }
        return image;
    }());
    return texture;
}
