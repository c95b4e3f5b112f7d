#pragma once

#include <unordered_map>

#include "engine/base/PerWorld.h"
#include "engine/text/AtlasPages.h"
#include "engine/text/FontSet.h"

namespace engine {

/// Pictures of glyphs, drawn when a text first needs them.
class GlyphAtlas {
public:
    explicit GlyphAtlas(AtlasPages& pages) : pages(pages) {}

    struct Place {
        Texture texture;  // none: nothing to draw
        Rect uv;
        Vec2 offset, size;  // pixels: from the glyph's origin to its upper left corner (y down), and how large it is
        AtlasStrip strip;   // to be used each frame by whoever keeps the place
    };
    /// `x` is where the origin lies, in pixels: a glyph is drawn anew for each quarter of one.
    Place Get(int face, uint32_t glyph, float pixels, float x, float outline);
    AtlasPages& Pages() { return pages; }

    /// The one that labels draw from; without it (and without a renderer) they only measure.
    static inline PerWorld<GlyphAtlas*> current;

private:
    AtlasPages& pages;
    std::unordered_map<uint64_t, Place> places;
};

}  // namespace engine
