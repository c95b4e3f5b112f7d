#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Pixels.h"
#include "engine/render/Quads.h"

namespace engine {

/// A strip of an atlas page, as whoever draws from it remembers it.
struct AtlasStrip {
    uint32_t number = 0, filling = 0;
    friend bool operator==(AtlasStrip, AtlasStrip) = default;
};

/// Textures that sprites and glyphs share, so that a screen is drawn in one go.
///
/// Pictures stand in strips. Sprites stay until they are removed. Glyphs come and go: where room is short, the strips that
/// nobody has drawn from for longest are filled anew, but none that this frame draws from. So whoever keeps places from frame to
/// frame tells each frame that it still uses them, and hears when they are gone. Pictures of things go, too, but last: there are
/// more than all pages hold, and each is read from a file again.
class AtlasPages {
public:
    explicit AtlasPages(Renderer& renderer, int width = 2048, int height = 4096, int mostPages = 4)
        : renderer(renderer), width(width), height(height), mostPages(mostPages) {}
    ~AtlasPages();
    AtlasPages(const AtlasPages&) = delete;
    AtlasPages& operator=(const AtlasPages&) = delete;

    struct Place {
        Texture texture;  // none: too large, or all pages are full of what is in use
        Rect pixels;
        AtlasStrip strip;
    };
    enum class Keep { WhileUsed, WhileThereIsRoom, UntilRemoved };
    Place Insert(const Pixels& picture, Keep keep);
    void Remove(const Place& place);  // one that was kept
    Vec2 PageSize() const { return {float(width), float(height)}; }

    void NextFrame() { ++frame; }
    /// False when something else stands there by now.
    bool Use(AtlasStrip strip);
    bool Has(AtlasStrip strip) const { return strips[strip.number].filling == strip.filling; }

private:
    struct Strip {
        uint32_t filling;
        uint16_t page;
        int y, height;
        int filled = 0;  // from the left
        int kept = 0;    // pictures that stay
        bool goesLast = false;
        int64_t used = -1;  // frame; -1 for an empty strip
    };
    struct Page {
        Texture texture;
        std::vector<uint32_t> strips;  // from the top
    };
    Strip* FindStrip(int pictureWidth, int pictureHeight, Keep keep);
    Strip* MakeStrip(int stripHeight, int64_t usedBefore, bool takesAll = false);
    uint32_t NewStrip(uint16_t page, int y, int stripHeight);

    Renderer& renderer;
    const int width, height, mostPages;
    std::vector<Page> pages;
    std::vector<Strip> strips;
    std::vector<uint32_t> spare;  // numbers without a strip
    uint32_t fillings = 0;
    int64_t frame = 0;
    Pixels bordered;
};

}  // namespace engine
