#pragma once
#include "engine/math/Vector.h"
#include <cstdint>
#include <string>
#include <vector>

// One pixel, 8 bits a channel, not premultiplied.
struct Pixel {
    uint8_t r = 0, g = 0, b = 0, a = 0;
    constexpr bool operator==(const Pixel&) const = default;
};

Pixel ToPixel(Color color);

// Pixels in memory; the first row is the bottom one.
struct Image {
    int width = 0, height = 0;
    std::vector<Pixel> pixels;

    Image() = default;
    Image(int width, int height) : width(width), height(height), pixels(size_t(width) * height) {}

    Pixel& At(int x, int y) { return pixels[size_t(y) * width + x]; }
    const Pixel& At(int x, int y) const { return pixels[size_t(y) * width + x]; }

    bool SavePng(const std::string& path) const;
};
