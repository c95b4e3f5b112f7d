/*
 * Draws SVG files on a Canvas by way of librsvg and cairo. SvgSize gives the size in units,
 * DrawSvg multiplies it by the canvas's scale, renders into a cairo surface of that many pixels,
 * and copies these into Pixels with straight alpha for the canvas. Failures to read or render end
 * in an exception, and the smart pointers give the library objects back on the way out.
 */
#include "tools/content/draw/Svg.h"

#include <librsvg/rsvg.h>

#include <cmath>
#include <memory>
#include <stdexcept>

namespace content {
namespace {

struct Free {
    void operator()(RsvgHandle* drawing) const { g_object_unref(drawing); }
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
    void operator()(cairo_t* context) const { cairo_destroy(context); }
};

[[noreturn]] void Fail(GError* error) {
    // Copied first, because the message goes with the error.
    const std::string why = error->message;
    g_error_free(error);
    throw std::runtime_error("svg: " + why);
}

std::unique_ptr<RsvgHandle, Free> Open(std::string_view svg) {
    GError* error = nullptr;
    RsvgHandle* drawing = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error);
    if (!drawing) Fail(error);
    return std::unique_ptr<RsvgHandle, Free>(drawing);
}

}  // namespace

Vec2 SvgSize(std::string_view svg) {
    gboolean hasBox = false;
    RsvgRectangle box{};
    rsvg_handle_get_intrinsic_dimensions(Open(svg).get(), nullptr, nullptr, nullptr, nullptr, &hasBox, &box);
    if (!hasBox) throw std::runtime_error("svg: expected a view box");
    return {float(box.width), float(box.height)};
}

void DrawSvg(Canvas& canvas, std::string_view svg) {
    const Vec2 size = SvgSize(svg) * canvas.Scale();
    // Part of a pixel takes a whole one, while the drawing below keeps its exact size and isn't
    // stretched.
    Pixels picture(int(std::ceil(size.x)), int(std::ceil(size.y)));
    const std::unique_ptr<cairo_surface_t, Free> surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, picture.width, picture.height));
    const std::unique_ptr<cairo_t, Free> context(cairo_create(surface.get()));
    const RsvgRectangle place{0, 0, size.x, size.y};
    GError* error = nullptr;
    if (!rsvg_handle_render_document(Open(svg).get(), context.get(), &place, &error)) Fail(error);
    // Cairo may still hold back drawing; its pixels can be read after this.
    cairo_surface_flush(surface.get());
    for (int y = 0; y < picture.height; ++y) {
        // Rows are stepped in bytes, since the stride may be more than 4 times the width.
        const auto* row = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(surface.get()) +
                                                            ptrdiff_t(y) * cairo_image_surface_get_stride(surface.get()));
        for (int x = 0; x < picture.width; ++x) {  // its colours are premultiplied
            const uint32_t a = row[x] >> 24;
            uint8_t* to = picture.At(x, y);
            // Undoes the premultiplying with rounding: alpha 128 and red 64 give (64 * 255 + 64) /
            // 128 = 128. Shifts of 16, 8 and 0 take red, green and blue.
            for (int k = 0; k < 3; ++k) to[k] = a ? uint8_t(((row[x] >> (16 - 8 * k) & 255) * 255 + a / 2) / a) : 0;
            to[3] = uint8_t(a);
        }
    }
    // The rounded size in units, so pixels aren't squeezed: 20.6 becomes 21 pixels, at scale 2
    // that is 10.5 units.
    canvas.Draw(picture, {0, 0, float(picture.width) / canvas.Scale(), float(picture.height) / canvas.Scale()});
}

}  // namespace content
