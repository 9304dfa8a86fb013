#include "engine/media/Image.h"
#include "engine/core/Log.h"
#include "engine/math/Math.h"
#include <png.h>

Pixel ToPixel(Color c) {
    auto part = [](float v) { return static_cast<uint8_t>(Clamp01(v) * 255 + 0.5f); };
    return {part(c.r), part(c.g), part(c.b), part(c.a)};
}

bool Image::SavePng(const std::string& path) const {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = static_cast<png_uint_32>(width);
    png.height = static_cast<png_uint_32>(height);
    png.format = PNG_FORMAT_RGBA;
    // PNG files begin with the top row, an Image ends with it: the negative stride turns the order round.
    if (png_image_write_to_file(&png, path.c_str(), 0, pixels.data(), -width * 4, nullptr)) return true;
    LogError("The picture {} can't be written: {}", path, png.message);
    return false;
}
