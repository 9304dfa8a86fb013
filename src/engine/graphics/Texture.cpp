#include "engine/graphics/Texture.h"
#include "engine/graphics/Arrivals.h"
#include "engine/graphics/Gpu.h"
#include "engine/math/Math.h"
#include "engine/recipes/Noise.h"
#include "engine/recipes/Recipes.h"
#include <climits>

static constexpr int PatternSize = 256;
static constexpr int PixelsAtOnce = 128 * 1024; // that are sent in one frame

static Arrivals<Texture>& ArrivingTextures() {
    static Arrivals<Texture> arrivals;
    return arrivals;
}

static std::unique_ptr<Asset> LoadTexture(const AssetFile& file) {
    Image image;
    if (!BuildImage(file, image)) return nullptr;
    auto texture = std::make_unique<Texture>(std::move(image));
    ArrivingTextures().Add(*texture);
    return texture;
}

const AssetKind Texture::Kind{".svg", LoadTexture};

void Texture::SendAhead() {
    for (int pixels = PixelsAtOnce; pixels > 0; ArrivingTextures().Done()) {
        Texture* texture = ArrivingTextures().First();
        if (!texture || !texture->Send(pixels)) return;
    }
}

// Each pixel is the mean of four. Of an odd row or column, the last is left out.
static Image Halved(const Image& image) {
    Image half(std::max(image.width / 2, 1), std::max(image.height / 2, 1));
    for (int y = 0; y < half.height; y++)
        for (int x = 0; x < half.width; x++) {
            int right = std::min(x * 2 + 1, image.width - 1), upper = std::min(y * 2 + 1, image.height - 1);
            const Pixel &a = image.At(x * 2, y * 2), &b = image.At(right, y * 2), &c = image.At(x * 2, upper),
                        &d = image.At(right, upper);
            auto mean = [](int sum) { return static_cast<uint8_t>((sum + 2) / 4); };
            half.At(x, y) = {mean(a.r + b.r + c.r + d.r), mean(a.g + b.g + c.g + d.g),
                             mean(a.b + b.b + c.b + d.b), mean(a.a + b.a + c.a + d.a)};
        }
    return half;
}

Texture::Texture(Image pixels) : Texture(pixels.width, pixels.height) {
    _isTarget = false;
    _levels.push_back(std::move(pixels));
    while (_levels.back().width > 1 || _levels.back().height > 1) _levels.push_back(Halved(_levels.back()));
}

Texture::Texture(const uint8_t* texels, int width, int height) : Texture(width, height) {
    _isTarget = false;
    _texels = texels;
}

Texture::Texture(int width, int height)
    : _width(width), _height(height), _isTarget(true),
      _texture(std::make_unique<GpuObject>(GpuObject::Texture)),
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
    static Texture empty(Image(1, 1)); // for targets that no camera has drawn into yet
    if (_isTarget) return _isStale || !_texture->Exists() ? empty.Id() : _texture->Id();
    int all = INT_MAX;
    Send(all);
    if (_changed.empty()) return _texture->Id();
    Gpu::EditTexture(_texture->Id());
    glPixelStorei(GL_UNPACK_ROW_LENGTH, _width);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    for (const Area& area : _changed)
        glTexSubImage2D(GL_TEXTURE_2D, 0, area.x, area.y, area.width, area.height, GL_RED, GL_UNSIGNED_BYTE,
                        _texels + ptrdiff_t{area.y} * _width + area.x);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
    _changed.clear();
    return _texture->Id();
}

// Sends about so many of the pixels that the device doesn't have yet, and takes them off the number. True when all are
// there.
bool Texture::Send(int& pixels) {
    bool isNew = _isStale || !_texture->Exists();
    if (!isNew && _sentLevels == _levels.size()) return true;
    if (isNew) Make();
    Gpu::EditTexture(_texture->Id());
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    while (_sentLevels < _levels.size() && pixels > 0) {
        const Image& level = _levels[_sentLevels];
        int rows = std::min((pixels - 1) / level.width + 1, level.height - _sentRows);
        glTexSubImage2D(GL_TEXTURE_2D, static_cast<GLint>(_sentLevels), 0, _sentRows, level.width, rows,
                        GL_RGBA, GL_UNSIGNED_BYTE, &level.At(0, _sentRows));
        pixels -= rows * level.width;
        _sentRows += rows;
        if (_sentRows < level.height) continue;
        _sentLevels++;
        _sentRows = 0;
    }
    return _sentLevels == _levels.size();
}

void Texture::Make() {
    _isStale = false;
    _sentLevels = 0;
    _sentRows = 0;
    Gpu::MakeTexture(*_texture, _texels ? GL_R8 : GL_RGBA8, _width, _height, GL_LINEAR,
                     std::max(static_cast<int>(_levels.size()), 1));
    if (_texels) _changed = {{0, 0, _width, _height}};
}

uint32_t Texture::Frame() {
    if (_isStale || !_texture->Exists()) {
        Make();
        Gpu::MakeFrame(*_frame, _texture.get(), nullptr);
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
    }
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
