#pragma once

#include <unordered_map>
#include <vector>

#include "engine/render/Renderer.h"
#include "engine/text/FontSet.h"

namespace engine {

/// Pictures of glyphs on a few textures that fill as texts are drawn. When all are full they start anew: whoever holds places
/// of glyphs compares the generation and asks again.
class GlyphAtlas {
public:
    explicit GlyphAtlas(Renderer& renderer) : renderer(renderer) {}
    ~GlyphAtlas();

    struct Place {
        Texture texture;
        Rect uv;
        Vec2 offset, size;  // pixels: from the glyph's origin to its upper left corner (y down), and how large it is
    };
    /// `x` is where the origin lies, in pixels: a glyph is drawn anew for each quarter of one.
    const Place& Get(int face, uint32_t glyph, float pixels, float x, float outline);
    uint32_t Generation() const { return generation; }

    /// The one that labels draw from; without it (and without a renderer) they only measure.
    static inline GlyphAtlas* current = nullptr;

private:
    struct Page {
        Texture texture;
        int x = 1, y = 1, row = 0;
    };
    static constexpr int PageSize = 1024, MostPages = 6;
    Page& Room(int width, int height);

    Renderer& renderer;
    std::vector<Page> pages;
    std::unordered_map<uint64_t, Place> places;
    uint32_t generation = 1;
};

}  // namespace engine
