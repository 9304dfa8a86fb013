#pragma once
#include <string>
#include <string_view>

struct Image;

// Replaces the names of palette colors: "@sand" becomes "#f3d9a4". Unknown names are reported.
std::string WithPaletteColors(std::string_view svg, std::string_view file);

// An image as a data address, which an SVG can show.
std::string EmbeddedImage(const Image& image);

// Draws an SVG in its own size, in pixels.
bool DrawSvg(const std::string& svg, std::string_view file, Image& image);
