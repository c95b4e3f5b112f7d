#pragma once

#include <string_view>
#include <vector>

#include "engine/base/Dict.h"
#include "engine/base/Func.h"
#include "engine/base/Math.h"
#include "engine/base/Pixels.h"
#include "engine/base/Ptr.h"
#include "engine/render/Quads.h"
#include "engine/text/AtlasPages.h"

namespace engine {

class Json;

/// How much of each side keeps its size when a picture is stretched, in units.
struct SliceBorder {
    float left = 0, bottom = 0, right = 0, top = 0;
    bool IsNone() const { return left == 0 && bottom == 0 && right == 0 && top == 0; }
};

/// One piece of a drawn picture: where it stands (y up, as widgets have it) and its share of the texture (y down).
struct SpriteQuad {
    Rect place, uv;
};

/// One picture of an atlas. All lengths but `onPage` are units of the interface.
struct AtlasSprite {
    String name;
    int page = 0;
    Rect onPage;         // pixels, with the bleed
    Vec2 size;           // its own size, without the bleed
    SliceBorder border;  // counted from the shape, without the bleed
    float bleed = 0;     // room on every side for shadow or glow: drawn outside the widget
    bool whole = false;  // scaled as one picture, never sliced
    Vec2 pageSize;       // pixels
    bool canGo = false;  // when others need its room; the atlas's own stay
    AtlasStrip strip{};  // only of one that can go

    /// The picture in `widget`, in one quad or up to nine; returns how many. Where both borders of a side don't fit, they
    /// shrink together. A border of the caller's own replaces this one's while any of its values is not 0.
    int Cut(const Rect& widget, SpriteQuad (&out)[9], const SliceBorder& own = {}) const;
};

/// Pictures that share a few textures, found by name.
class Atlas {
public:
    static constexpr const char* AssetKind = "atlas";

    /// Reads `<folder>/<name>.json` and the pages it names. Null, with the reason logged, when a file is missing or broken.
    static Ptr<Atlas> Load(const String& folder, const String& name);
    /// The same from memory; pages in the description's order.
    static Ptr<Atlas> Read(const String& name, const Json& description, std::vector<Pixels> pages);

    const String& Name() const { return name; }
    const std::vector<AtlasSprite>& Sprites() const { return sprites; }
    /// Null for an unknown name, which is reported once.
    const AtlasSprite* Find(std::string_view sprite) const;
    bool Has(std::string_view sprite) const { return index.Contains(sprite) || LoadMore(sprite); }
    /// Each frame, by whoever goes on drawing what it has found. False when it has had to make room: then find it again.
    bool Use(AtlasStrip strip) const { return shared->Use(strip); }

    /// Where to find pictures that the atlas does not hold: each is loaded and laid on the shared pages when it is asked for,
    /// and makes room for others when nobody has shown it for long.
    /// An empty picture means that there is none of this name. All are drawn `size` units large.
    void SetMore(Func<Pixels(std::string_view sprite)> load, Vec2 size);

    /// Hands the pages over as textures, once. Sizes are known before, textures only after.
    void Upload(Renderer& renderer);
    /// The same, onto pages that are shared with glyphs: for pictures that nearly every screen shows.
    void Upload(AtlasPages& pages);
    void Release(Renderer& renderer);
    Texture PageTexture(int page) const { return size_t(page) < textures.size() ? textures[size_t(page)] : Texture(); }
    const std::vector<Pixels>& Pages() const { return pages; }  // empty after Upload

private:
    bool LoadMore(std::string_view sprite) const;
    bool Lay(AtlasSprite& sprite, const Pixels& picture, AtlasPages::Keep keep);

    String name;
    std::vector<AtlasSprite> sprites;
    Dict<String, uint32_t> index;
    Func<Pixels(std::string_view)> more;
    Vec2 moreSize;
    std::vector<Pixels> pages;
    std::vector<Texture> textures;
    AtlasPages* shared = nullptr;  // whose the textures are
    std::vector<AtlasPages::Place> places;
    mutable Dict<String, bool> reported, absent;
};

}  // namespace engine
