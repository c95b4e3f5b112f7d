#include "engine/text/GlyphAtlas.h"

#include <algorithm>
#include <cmath>

namespace engine {

GlyphAtlas::~GlyphAtlas() {
    for (const Page& page : pages) renderer.Release(page.texture);
}

GlyphAtlas::Page& GlyphAtlas::Room(int width, int height) {
    for (Page& page : pages) {
        if (page.x + width + 1 > PageSize) {
            page.x = 1;
            page.y += page.row + 1;
            page.row = 0;
        }
        if (page.y + height + 1 <= PageSize && page.x + width + 1 <= PageSize) return page;
    }
    if (pages.size() == MostPages) {
        for (Page& page : pages) page.x = page.y = 1, page.row = 0;
        places.clear();
        ++generation;
        return pages.front();
    }
    pages.push_back({renderer.CreateTexture(Pixels(PageSize, PageSize)), 1, 1, 0});
    return pages.back();
}

const GlyphAtlas::Place& GlyphAtlas::Get(int face, uint32_t glyph, float pixels, float x, float outline) {
    const int quarter = int(std::floor((x - std::floor(x)) * 4));
    const uint64_t key = uint64_t(face) << 56 | uint64_t(glyph & 0xFFFFF) << 36 | uint64_t(std::lround(pixels * 8) & 0xFFFF) << 12 |
                         uint64_t(std::lround(outline * 8) & 0xFF) << 4 | uint64_t(quarter);
    if (const auto found = places.find(key); found != places.end()) return found->second;

    const FontSet::Bitmap drawn = FontSet::Instance().Draw(face, glyph, pixels, quarter, outline);
    Place place{};
    if (drawn.width > 0 && drawn.width < PageSize - 2 && drawn.height < PageSize - 2) {
        Page& page = Room(drawn.width, drawn.height);
        // With an empty border, so that neighbours don't shine in.
        Pixels picture(drawn.width + 2, drawn.height + 2);
        for (size_t i = 0; i < picture.data.size(); i += 4) picture.data[i] = picture.data[i + 1] = picture.data[i + 2] = 255;
        for (int row = 0; row < drawn.height; ++row)
            for (int column = 0; column < drawn.width; ++column)
                picture.At(column + 1, row + 1)[3] = drawn.alpha[size_t(row) * size_t(drawn.width) + size_t(column)];
        renderer.UpdateTexture(page.texture, page.x - 1, page.y - 1, picture);
        constexpr float Unit = 1.0f / PageSize;
        place = {page.texture,
                 {float(page.x) * Unit, float(page.y) * Unit, float(drawn.width) * Unit, float(drawn.height) * Unit},
                 {float(drawn.left), float(-drawn.top)},
                 {float(drawn.width), float(drawn.height)}};
        page.x += drawn.width + 1;
        page.row = std::max(page.row, drawn.height);
    }
    return places.emplace(key, place).first->second;
}

}  // namespace engine
