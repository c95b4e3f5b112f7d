/*
 * Turns a JSON description and its page pictures into sprites found by name, and cuts a sprite
 * into textured quads for a widget. Load decodes the files and hands them to Read; one of the two
 * Upload methods then gives the pages to the renderer or, sprite by sprite, to shared pages, and
 * drops the pixels. On shared pages a lookup may also fetch an unknown picture through the
 * function from SetMore, so even the const Find can change the atlas.
 */
#include "engine/ui/Atlas.h"

#include <algorithm>
#include <fstream>
#include <iterator>

#include "engine/base/Log.h"
#include "engine/base/Sort.h"
#include "engine/json/Json.h"
#include "engine/render/Renderer.h"

namespace engine {

int AtlasSprite::Cut(const Rect& widget, SpriteQuad (&out)[9], const SliceBorder& own) const {
    const Rect outer{widget.x - bleed, widget.y - bleed, widget.width + 2 * bleed, widget.height + 2 * bleed};
    const SliceBorder& slices = own.IsNone() ? border : own;
    if (whole || slices.IsNone()) {
        // The bleed grows with a picture that is scaled as one.
        const float sx = size.x > 0 ? widget.width / size.x : 1, sy = size.y > 0 ? widget.height / size.y : 1;
        // A sprite 20 wide with a bleed of 2, shown in a widget 40 wide, has sx = 2: the quad
        // starts 4 to the left of the widget and is 48 wide.
        const Rect place{widget.x - bleed * sx, widget.y - bleed * sy, widget.width + 2 * bleed * sx, widget.height + 2 * bleed * sy};
        out[0] = {place, {onPage.x / pageSize.x, onPage.y / pageSize.y, onPage.width / pageSize.x, onPage.height / pageSize.y}};
        return 1;
    }
    // Edges from left to right and from above to below, in units and in pixels of the page.
    const auto edges = [](float length, float first, float last, float pixels, float unitsOfPicture, float(&at)[4], float(&uv)[4]) {
        // `scale` is page pixels per unit. Only the places shrink, not the pixels: borders of 30
        // and 30 in a length of 40 shrink by 2/3, so both inner edges meet at 20, while each
        // border still shows all its pixels, squeezed.
        const float scale = pixels / unitsOfPicture, shrink = first + last > length ? length / (first + last) : 1;
        at[0] = 0, at[1] = first * shrink, at[2] = length - last * shrink, at[3] = length;
        uv[0] = 0, uv[1] = first * scale, uv[2] = pixels - last * scale, uv[3] = pixels;
    };
    float x[4], y[4], u[4], v[4];
    // The borders are counted from the shape, but `outer` and `onPage` include the bleed, so it is
    // added to each border and twice to the size. Without it the cuts would fall too far out.
    edges(outer.width, slices.left + bleed, slices.right + bleed, onPage.width, size.x + 2 * bleed, x, u);
    edges(outer.height, slices.top + bleed, slices.bottom + bleed, onPage.height, size.y + 2 * bleed, y, v);
    int count = 0;
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const float w = x[column + 1] - x[column], h = y[row + 1] - y[row];
            // A border of 0 or a middle without room makes no quad. The quads that remain are
            // packed at the front of `out`; entries from `count` on are left as they were.
            if (w <= 0 || h <= 0) continue;
            // Row 0 is the top one on the page, where y runs down. The widget's y runs up, so a
            // row's lower edge is measured back from the top of `outer`.
            out[count++] = {{outer.x + x[column], outer.y + outer.height - y[row + 1], w, h},
                            {(onPage.x + u[column]) / pageSize.x, (onPage.y + v[row]) / pageSize.y,
                             (u[column + 1] - u[column]) / pageSize.x, (v[row + 1] - v[row]) / pageSize.y}};
        }
    }
    return count;
}

Ptr<Atlas> Atlas::Load(const String& folder, const String& name) {
    const String path = folder + "/" + name + ".json";
    String error;
    const Ptr<const Json> description = Json::Load(path, &error);
    if (!description) {
        LogError(error);
        return nullptr;
    }
    std::vector<Pixels> pages;
    for (const Json& page : (*description)["pages"]) {
        const String file = folder + "/" + std::string(page.Text());
        std::ifstream stream(file, std::ios::binary);
        // A stream that did not open yields no bytes, so missing and undecodable pages both end at
        // the width check below. One such page gives up the whole atlas.
        const std::string bytes{std::istreambuf_iterator<char>(stream), {}};
        pages.push_back(DecodePicture(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()));
        if (pages.back().width > 0) continue;
        LogError(path + ": page " + file + " is missing or damaged");
        return nullptr;
    }
    return Read(name, *description, std::move(pages));
}

Ptr<Atlas> Atlas::Read(const String& name, const Json& description, std::vector<Pixels> pages) {
    auto atlas = std::make_shared<Atlas>();
    atlas->name = name;
    for (const Json& entry : description["sprites"]) {
        const Json &place = entry["at"], &size = entry["size"], &border = entry["border"];
        AtlasSprite sprite;
        sprite.name = entry.Name();
        sprite.page = entry["page"].Int();
        // Checked before `pages` is indexed. Only this sprite is skipped; the rest of the atlas
        // still loads.
        if (place.size() != 4 || size.size() != 2 || sprite.page < 0 || size_t(sprite.page) >= pages.size()) {
            LogError("atlas " + name + ": sprite \"" + sprite.name + "\" has no place on a page");
            continue;
        }
        const Pixels& page = pages[size_t(sprite.page)];
        sprite.pageSize = {float(page.width), float(page.height)};
        sprite.onPage = {place[0].Float(), place[1].Float(), place[2].Float(), place[3].Float()};
        sprite.size = {size[0].Float(), size[1].Float()};
        sprite.border = {border[0].Float(), border[1].Float(), border[2].Float(), border[3].Float()};
        sprite.bleed = entry["bleed"].Float();
        sprite.whole = entry["whole"].Bool();
        // The number is taken before the push, so it is the slot that the sprite is about to fill.
        // Of two entries with one name the first stays.
        if (atlas->index.Add(sprite.name, uint32_t(atlas->sprites.size()))) atlas->sprites.push_back(std::move(sprite));
    }
    if (atlas->sprites.empty()) LogWarning("atlas " + name + " has no sprites");
    // Moved only now, because the loop above reads the page sizes from `pages`.
    atlas->pages = std::move(pages);
    return atlas;
}

const AtlasSprite* Atlas::Find(std::string_view sprite) const {
    const uint32_t* at = index.Find(sprite);
    // A sprite that can go counts as found only while its strip is still held. Otherwise LoadMore
    // fetches it anew. The pointer leads into `sprites`, so it must not be kept across a lookup
    // that may append one.
    if (at && (!sprites[*at].canGo || Use(sprites[*at].strip))) return &sprites[*at];
    if (LoadMore(sprite)) return &sprites[*index.Find(sprite)];
    if (reported.Add(sprite, true)) LogWarning("atlas " + name + " has no sprite \"" + std::string(sprite) + "\"");
    return nullptr;
}

void Atlas::Upload(Renderer& renderer) {
    // Textures are pushed in the order of the pages, so each sprite's `page` stays the right
    // index.
    for (const Pixels& page : pages) textures.push_back(renderer.CreateTexture(page));
    pages.clear();
    pages.shrink_to_fit();
}

void Atlas::Upload(AtlasPages& to) {
    shared = &to;
    std::vector<AtlasSprite*> byHeight;  // so that strips are filled well
    for (AtlasSprite& sprite : sprites) byHeight.push_back(&sprite);
    // Pointers are sorted, not the sprites: `index` holds positions in `sprites`, which must not
    // change.
    Sort(byHeight, [](const AtlasSprite* a, const AtlasSprite* b) { return a->onPage.height > b->onPage.height; });
    for (AtlasSprite* sprite : byHeight) {
        // The old page and place have to be read before Lay, which overwrites both with those on
        // the shared pages.
        const Pixels& page = pages[size_t(sprite->page)];
        const Rect& at = sprite->onPage;
        // A place that reaches past the right or lower edge is cut to what the page has: at x =
        // 250, 10 wide, on a page of 256, 6 columns are copied.
        Pixels picture(std::min(int(at.width), page.width - int(at.x)), std::min(int(at.height), page.height - int(at.y)));
        for (int y = 0; y < picture.height; ++y)
            std::copy_n(page.At(int(at.x), int(at.y) + y), size_t(picture.width) * 4, picture.At(0, y));
        Lay(*sprite, picture, AtlasPages::Keep::UntilRemoved);
    }
    pages.clear();
    pages.shrink_to_fit();
}

bool Atlas::Lay(AtlasSprite& sprite, const Pixels& picture, AtlasPages::Keep keep) {
    const AtlasPages::Place place = shared->Insert(picture, keep);
    if (!place.texture) LogError("atlas " + name + ": no room for sprite \"" + sprite.name + "\"");
    const auto known = std::find(textures.begin(), textures.end(), place.texture);
    // For a texture not seen before this is the index that the push below gives it: with two known
    // textures, a third gets page 2.
    sprite.page = int(known - textures.begin());
    if (known == textures.end()) textures.push_back(place.texture);
    sprite.onPage = place.pixels;
    sprite.pageSize = shared->PageSize();
    // These places are handed back in Release. A picture that can go is followed by its strip
    // instead, which Find passes to Use.
    if (keep == AtlasPages::Keep::UntilRemoved) places.push_back(place);
    else sprite.strip = place.strip;
    return bool(place.texture);
}

void Atlas::SetMore(Func<Pixels(std::string_view)> load, Vec2 size) {
    more = std::move(load);
    moreSize = size;
}

bool Atlas::LoadMore(std::string_view wanted) const {
    // Needs the shared pages from Upload. A name that once brought no picture is not asked for
    // again.
    if (!more || !shared || wanted.empty() || absent.Contains(wanted)) return false;
    const Pixels picture = more(wanted);
    if (picture.data.empty()) {
        absent.Add(wanted, true);
        return false;
    }
    Atlas& self = const_cast<Atlas&>(*this);  // the same atlas to whoever asks: it only holds what it has always had
    // The name is already there when a picture that had to go comes back. Then its old entry is
    // kept and only gets a new place.
    if (self.index.Add(wanted, uint32_t(sprites.size()))) {
        AtlasSprite sprite;
        sprite.name = wanted;
        sprite.size = moreSize;
        sprite.whole = sprite.canGo = true;
        self.sprites.push_back(std::move(sprite));
    }
    return self.Lay(self.sprites[*index.Find(wanted)], picture, AtlasPages::Keep::WhileThereIsRoom);
}

void Atlas::Release(Renderer& renderer) {
    // Shared textures belong to `shared`, so only the places in them are given up. The textures
    // themselves are released only when the atlas made its own.
    for (const AtlasPages::Place& place : places) shared->Remove(place);
    if (!shared)
        for (const Texture texture : textures) renderer.Release(texture);
    places.clear();
    textures.clear();
}

}  // namespace engine
