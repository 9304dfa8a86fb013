/*
 * Turns SVG text into pixels, and pixels into text that an SVG can hold. WithPaletteColors and
 * EmbeddedImage make text for an SVG, while DrawSvg has librsvg paint one on a cairo surface and
 * copies the result into an Image. An Image keeps its bottom row first, whereas PNG and cairo
 * start at the top, so both directions flip the rows. Cairo also multiplies colors by alpha, which
 * is divided out again before SpreadColors fills the transparent pixels.
 */
#include "engine/recipes/SvgImage.h"
#include "engine/core/Log.h"
#include "engine/data/Palette.h"
#include "engine/media/Image.h"
#include <cairo.h>
#include <cctype>
#include <librsvg/rsvg.h>
#include <memory>
#include <png.h>

// In pixels, for each side. At this limit the cairo surface alone takes 8192 * 8192 * 4 bytes,
// which is 256 MiB.
static constexpr double MaxSize = 8192;

std::string WithPaletteColors(std::string_view svg, std::string_view file) {
    static constexpr char digits[] = "0123456789abcdef";
    std::string out;
    for (size_t at; (at = svg.find('@')) != std::string_view::npos;) {
        // A name ends at the first character that is neither a letter nor a digit, so "@sand-2"
        // looks up "sand" and keeps "-2".
        size_t end = at + 1;
        while (end < svg.size() && std::isalnum(static_cast<unsigned char>(svg[end]))) end++;
        std::string_view name = svg.substr(at + 1, end - at - 1);
        Color color;
        // An unknown name is still replaced, by whatever color holds then, so no "@" stays in the
        // text.
        if (!FindPaletteColor(name, color)) LogWarning("{}: the palette has no color \"{}\"", file, name);
        Pixel pixel = ToPixel(color);
        out.append(svg.substr(0, at)) += '#';
        // Two digits for each part, high half first: 243 is 15 * 16 + 3 and becomes "f3". Alpha is
        // left out.
        for (uint8_t part : {pixel.r, pixel.g, pixel.b}) (out += digits[part >> 4]) += digits[part & 15];
        // Moves only the view past the name. The caller's text stays as it is, and replaced text
        // is not searched again.
        svg.remove_prefix(end);
    }
    return out.append(svg);
}

std::string EmbeddedImage(const Image& image) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = static_cast<png_uint_32>(image.width);
    png.height = static_cast<png_uint_32>(image.height);
    png.format = PNG_FORMAT_RGBA;
    png.flags = PNG_IMAGE_FLAG_FAST;
    // An upper limit for the buffer. Writing then sets size to the bytes really used, and only
    // those are encoded.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::vector<guchar> bytes(size);
    // The negative row length tells libpng that the bottom row comes first in memory.
    png_image_write_to_memory(&png, bytes.data(), &size, 0, image.pixels.data(), -image.width * 4, nullptr);
    std::unique_ptr<gchar, void (*)(gpointer)> text(g_base64_encode(bytes.data(), size), g_free);
    return std::string("data:image/png;base64,") + text.get();
}

// Undoes the multiplication by alpha, rounding to the nearest value: part 64 at alpha 128 gives
// (16320 + 64) / 128 = 128. Alpha must not be 0. The limit of 255 catches a part that is larger
// than its alpha.
static uint8_t Unmultiply(uint32_t part, uint32_t alpha) {
    return static_cast<uint8_t>(std::min(255u, (part * 255 + alpha / 2) / alpha));
}

// Gives transparent pixels the color of their neighbours. Textures are smoothed, so black pixels there would darken
// every edge.
static void SpreadColors(Image& image) {
    // The recursion ends at a single pixel. Sizes are halved rounding up, so 5 x 3 goes to 3 x 2,
    // 2 x 1 and 1 x 1.
    if (image.width <= 1 && image.height <= 1) return;
    Image half((image.width + 1) / 2, (image.height + 1) / 2);
    for (int y = 0; y < half.height; y++)
        for (int x = 0; x < half.width; x++) {
            uint32_t r = 0, g = 0, b = 0, weight = 0;
            for (int i = 0; i < 4; i++) {
                // Visits a block of 2 x 2 pixels. At an odd edge the last pixel is taken again
                // instead of reading outside the image.
                Pixel p = image.At(std::min(x * 2 + i % 2, image.width - 1),
                                   std::min(y * 2 + i / 2, image.height - 1));
                // Weighting by alpha keeps the meaningless color of transparent pixels out of the
                // average.
                r += p.r * p.a;
                g += p.g * p.a;
                b += p.b * p.a;
                weight += p.a;
            }
            // Alpha is rounded up, so a block with any visible pixel stays above 0. Rounded down,
            // a lone alpha of 1 would become 0 and its color would be overwritten in the next
            // call.
            if (weight > 0)
                half.At(x, y) = {static_cast<uint8_t>(r / weight), static_cast<uint8_t>(g / weight),
                                 static_cast<uint8_t>(b / weight), static_cast<uint8_t>((weight + 3) / 4)};
        }
    // Fills the gaps of the smaller image first, so that the loop below finds a color there even
    // far from visible pixels.
    SpreadColors(half);
    for (int y = 0; y < image.height; y++)
        for (int x = 0; x < image.width; x++)
            if (Pixel& pixel = image.At(x, y); pixel.a == 0) {
                pixel = half.At(x / 2, y / 2);
                // The copied pixel may have brought alpha along, but the shape of the picture must
                // not grow.
                pixel.a = 0;
            }
}

// Logs the problem and returns false on failure. The caller's image is replaced only at the very
// end, so until then it keeps its old content.
bool DrawSvg(const std::string& svg, std::string_view file, Image& image) {
    auto fail = [&](std::string_view problem) {
        LogError("{}: {}", file, problem);
        return false;
    };
    GError* error = nullptr;
    auto data = reinterpret_cast<const guint8*>(svg.data());
    std::unique_ptr<RsvgHandle, void (*)(gpointer)> handle(
        rsvg_handle_new_from_data(data, svg.size(), &error), g_object_unref);
    // Takes over the error that the line above may have set, so it is freed on every way out.
    std::unique_ptr<GError, void (*)(GError*)> reading(error, g_error_free);
    if (!handle) return fail(error ? error->message : "no picture");

    double width = 0, height = 0;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(handle.get(), &width, &height) || width < 1 || height < 1 ||
        width > MaxSize || height > MaxSize)
        return fail("the picture needs a width and a height in pixels");

    // Fractions are cut off, but the viewport keeps them: a width of 100.7 gives 100 pixels at
    // unchanged scale.
    Image drawn(static_cast<int>(width), static_cast<int>(height));
    std::unique_ptr<cairo_surface_t, void (*)(cairo_surface_t*)> surface(
        cairo_image_surface_create(CAIRO_FORMAT_ARGB32, drawn.width, drawn.height), cairo_surface_destroy);
    std::unique_ptr<cairo_t, void (*)(cairo_t*)> context(cairo_create(surface.get()), cairo_destroy);
    RsvgRectangle viewport{0, 0, width, height};
    error = nullptr;
    rsvg_handle_render_document(handle.get(), context.get(), &viewport, &error);
    std::unique_ptr<GError, void (*)(GError*)> drawing(error, g_error_free);
    if (error) return fail(error->message);

    // Cairo may hold back drawing until this call, so the pixels must not be read before it.
    cairo_surface_flush(surface.get());
    const unsigned char* rows = cairo_image_surface_get_data(surface.get());
    int stride = cairo_image_surface_get_stride(surface.get());
    for (int y = 0; y < drawn.height; y++) {
        // Row 0 of an image 100 high comes from cairo's row 99. The stride is in bytes and may be
        // longer than the pixels of a row.
        auto row = reinterpret_cast<const uint32_t*>(rows + size_t(drawn.height - 1 - y) * stride);
        for (int x = 0; x < drawn.width; x++) {
            uint32_t color = row[x], alpha = color >> 24;
            // Avoids a division by zero in Unmultiply. SpreadColors colors these pixels later.
            if (alpha == 0) continue;
            drawn.At(x, y) = {Unmultiply(color >> 16 & 255, alpha), Unmultiply(color >> 8 & 255, alpha),
                              Unmultiply(color & 255, alpha), static_cast<uint8_t>(alpha)};
        }
    }
    SpreadColors(drawn);
    image = std::move(drawn);
    return true;
}
