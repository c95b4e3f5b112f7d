/*
 * Packs pictures onto pages and writes the pages as PNG with a JSON index of where each sprite
 * lies. Add only checks and collects; Write sorts the entries, gives each a place on a shelf,
 * paints the pages and then lists the sprites by name. The place is kept in the entry's own
 * sprite, which is why the entries can be sorted again between painting and listing.
 */
#include "tools/content/draw/AtlasPages.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Sort.h"
#include "engine/json/Json.h"
#include "tools/content/WriteFile.h"

namespace content {

/// Each picture's outermost pixels go on around it, so that smoothing never mixes in a neighbour.
static constexpr int Seam = 2;

void AtlasPages::Add(AtlasSprite sprite, Pixels picture, bool rare) {
    // The width alone decides: when it is 0, a given height is replaced too.
    if (sprite.size.x == 0) sprite.size = {float(picture.width), float(picture.height)};
    // Write relies on this: whatever gets past here fits on an empty page. With pages of 2048 the
    // longest side allowed is 2044.
    if (picture.width + 2 * Seam > pageSize || picture.height + 2 * Seam > pageSize)
        throw std::runtime_error("atlas: " + sprite.name + " is larger than a page");
    entries.push_back({std::move(sprite), std::move(picture), rare});
}

// `left` and `top` are where the picture's own corner lands; the seam is painted outside of it.
// Clamping the source place repeats the edge pixels, so the picture must have at least one pixel.
static void Put(Pixels& page, const Pixels& picture, int left, int top) {
    for (int y = -Seam; y < picture.height + Seam; ++y)
        for (int x = -Seam; x < picture.width + Seam; ++x)
            std::copy_n(picture.At(std::clamp(x, 0, picture.width - 1), std::clamp(y, 0, picture.height - 1)), 4,
                        page.At(left + x, top + y));
}

void AtlasPages::Write(const String& folder, const String& name) {
    // Highest first, in shelves from above; what is left of a shelf's width is tried before a new one is opened.
    Sort(entries, [](const Entry& a, const Entry& b) {
        // Heights fall within the common ones and start anew with the rare. The name settles equal
        // heights, so that the layout doesn't hang on the order of Add.
        if (a.rare != b.rare) return b.rare;
        return a.picture.height != b.picture.height ? a.picture.height > b.picture.height : a.sprite.name.View() < b.sprite.name.View();
    });
    struct Shelf {
        int page, top, height, used;
    };
    std::vector<Shelf> shelves;
    std::vector<int> heights;  // used of each page
    for (Entry& entry : entries) {
        const int w = entry.picture.width + 2 * Seam, h = entry.picture.height + 2 * Seam;
        Shelf* shelf = nullptr;
        // The first shelf that fits wins, on whichever page it is, so a small rare picture may
        // still land on the first page.
        for (Shelf& open : shelves)
            if (!shelf && open.height >= h && open.used + w <= pageSize) shelf = &open;
        if (!shelf) {
            // Earlier pages are tried for a new shelf before another page is begun.
            int page = 0;
            while (size_t(page) < heights.size() && heights[size_t(page)] + h > pageSize) ++page;
            if (size_t(page) == heights.size()) heights.push_back(0);
            shelves.push_back({page, heights[size_t(page)], h, 0});
            heights[size_t(page)] += h;
            // Good for this round only, as the next push_back may move the shelves.
            shelf = &shelves.back();
        }
        entry.sprite.page = shelf->page;
        // The place leaves out the seam. A picture of 100 x 60 takes 104 x 64; first on an empty
        // page it lies at 2, 2, and the next on that shelf at 106, 2.
        entry.sprite.onPage = {float(shelf->used + Seam), float(shelf->top + Seam), float(entry.picture.width),
                               float(entry.picture.height)};
        shelf->used += w;
    }

    JsonWriter json;
    const auto numbers = [&json](const char* name, std::initializer_list<float> values) {
        json.Name(name).BeginList();
        for (const float value : values) json.Float(value);
        json.EndList();
    };
    json.BeginObject().Name("pages").BeginList();
    for (size_t page = 0; page < heights.size(); ++page) {
        int width = 0;
        for (const Shelf& shelf : shelves)
            if (size_t(shelf.page) == page) width = std::max(width, shelf.used);
        // A page is cut to its widest shelf and its used height, both rounded up to a multiple of
        // 4: 101 becomes 104.
        Pixels picture((width + 3) / 4 * 4, (heights[page] + 3) / 4 * 4);
        for (const Entry& entry : entries)
            if (size_t(entry.sprite.page) == page) Put(picture, entry.picture, int(entry.sprite.onPage.x), int(entry.sprite.onPage.y));
        const String file = name + "-" + std::to_string(page + 1) + ".png";
        if (!WritePng(picture, folder + "/" + file)) throw std::runtime_error(folder + "/" + file + ": can't be written");
        json.Text(file);
    }
    json.EndList().Name("sprites").BeginObject();
    Sort(entries, [](const Entry& a, const Entry& b) { return a.sprite.name.View() < b.sprite.name.View(); });
    for (const Entry& entry : entries) {
        const AtlasSprite& s = entry.sprite;
        json.Name(s.name).BeginObject().Name("page").Int(s.page);
        numbers("at", {s.onPage.x, s.onPage.y, s.onPage.width, s.onPage.height});
        numbers("size", {s.size.x, s.size.y});
        // Border, bleed and whole are written only when set, so a reader has to take their absence
        // as none.
        if (!s.border.IsNone()) numbers("border", {s.border.left, s.border.bottom, s.border.right, s.border.top});
        if (s.bleed > 0) json.Name("bleed").Float(s.bleed);
        if (s.whole) json.Name("whole").Bool(true);
        json.EndObject();
    }
    json.EndObject().EndObject();
    WriteFile(folder + "/" + name + ".json", json.Result());
}

}  // namespace content
