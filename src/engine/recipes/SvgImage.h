#pragma once
#include <string>
#include <string_view>

struct Image;

// The colors of the palette in place of their names: "@sand" becomes "#f3d9a4". Unknown names are reported.
std::string WithPaletteColors(std::string_view svg, std::string_view file);

// An image as an address that an SVG can show.
std::string EmbeddedImage(const Image& image);

// Draws an SVG text in the size that it gives itself in pixels.
bool DrawSvg(const std::string& svg, std::string_view file, Image& image);
