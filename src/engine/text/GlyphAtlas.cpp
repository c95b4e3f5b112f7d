/*
 * Finds the picture of a glyph in the atlas, or has FontSet draw it and puts it there. Get looks
 * up a key of all that changes the picture and asks the pages for its strip; if that fails, the
 * glyph is drawn and inserted anew.
 */
#include "engine/text/GlyphAtlas.h"

#include <cmath>

namespace engine {

GlyphAtlas::Place GlyphAtlas::Get(int face, uint32_t glyph, float pixels, float x, float outline) {
    const int quarter = int(std::floor((x - std::floor(x)) * 4));
    // Sizes and outlines count in eighths of a pixel: 12.5 becomes 100. The masks keep them out of
    // their neighbours' bits.
    const uint64_t key = uint64_t(face) << 56 | uint64_t(glyph & 0xFFFFF) << 36 | uint64_t(std::lround(pixels * 8) & 0xFFFF) << 12 |
                         uint64_t(std::lround(outline * 8) & 0xFF) << 4 | uint64_t(quarter);
    const auto found = places.find(key);
    if (found != places.end() && (!found->second.texture || pages.Use(found->second.strip))) return found->second;

    const FontSet::Bitmap drawn = FontSet::Instance().Draw(face, glyph, pixels, quarter, outline);
    Place place{};
    if (drawn.width > 0) {
        Pixels picture(drawn.width, drawn.height);
        for (size_t i = 0; i < drawn.alpha.size(); ++i) {
            uint8_t* pixel = &picture.data[i * 4];
            pixel[0] = pixel[1] = pixel[2] = 255;
            pixel[3] = drawn.alpha[i];
        }
        const AtlasPages::Place at = pages.Insert(picture, AtlasPages::Keep::WhileUsed);
        if (!at.texture) return place;  // perhaps there is room next time
        const Vec2 page = pages.PageSize();
        place = {at.texture,
                 {at.pixels.x / page.x, at.pixels.y / page.y, at.pixels.width / page.x, at.pixels.height / page.y},
                 {float(drawn.left), float(-drawn.top)},
                 {float(drawn.width), float(drawn.height)},
                 at.strip};
    }
    if (places.size() > 50000) std::erase_if(places, [&](const auto& p) { return p.second.texture && !pages.Has(p.second.strip); });
    // Glyphs without a picture are remembered too, and so aren't drawn again; a failed insert has
    // returned above and is tried anew.
    places[key] = place;
    return place;
}

}  // namespace engine
