/*
 * Turns a widget's rectangle into textured quads, for a named sprite of an atlas or for a picture
 * or texture of its own. Drawing a sprite looks up its name, fits the rectangle to the window's
 * pixels, cuts it along its borders, trims each piece to the filled share and mirrors it last. The
 * setters store a value and call Changed(). A sprite's Draw also notes which strip of the atlas it
 * drew from, and Prepare asks the atlas about that strip later.
 */
#include "engine/ui/UISprite.h"

#include <algorithm>

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/render/Renderer.h"
#include "engine/ui/PixelGrid.h"
#include "engine/ui/UISystem.h"

namespace engine {
namespace {

/// Cuts a quad to the filled share of its widget.
bool Fill(const Rect& widget, float amount, FillDirection direction, Rect& place, Rect& uv) {
    if (amount >= 1) return true;
    Rect kept = widget;
    if (direction == FillDirection::Right || direction == FillDirection::Left) {
        kept.width *= amount;
        // Left fills from the right end: a share of 0.25 of a width of 100 keeps 25 units and
        // moves their start by 75.
        if (direction == FillDirection::Left) kept.x += widget.width - kept.width;
    } else {
        kept.height *= amount;
        if (direction == FillDirection::Down) kept.y += widget.height - kept.height;
    }
    const float x0 = std::max(place.x, kept.x), x1 = std::min(place.x + place.width, kept.x + kept.width);
    const float y0 = std::max(place.y, kept.y), y1 = std::min(place.y + place.height, kept.y + kept.height);
    // A piece wholly outside the filled share is dropped. An empty one leaves here too, so the
    // divisions below have no zero beneath them.
    if (x1 <= x0 || y1 <= y0) return false;
    const Rect whole = place, wholeUv = uv;
    place = {x0, y0, x1 - x0, y1 - y0};
    uv.x = wholeUv.x + wholeUv.width * (x0 - whole.x) / whole.width;
    uv.width = wholeUv.width * place.width / whole.width;
    // Texture rows count from the top while places count from the bottom, so the start is measured
    // from the upper edge: a piece 10 high that keeps its lower 4 begins 0.6 into its uv.
    uv.y = wholeUv.y + wholeUv.height * (whole.y + whole.height - y1) / whole.height;
    uv.height = wholeUv.height * place.height / whole.height;
    return true;
}

}  // namespace

RECORD_ENUM(FillDirection, Right, Left, Up, Down)
RECORD_ENUM(UiShader, Picture, Gray, Additive, Alpha)
MEMBERS(UISprite, atlas, sprite, customBorder, fillAmount, fillDirection, mirrored, gray)
MEMBERS(UITexture, picture, uvRect, border, borderOffset, borderScale, fillAmount, shader, covers, round)

const Ptr<Atlas>& UISprite::GetAtlas() const { return atlas.Path().empty() && !atlas.IsSet() ? *defaultAtlas : atlas.Get(); }

void UISprite::SetAtlas(Ptr<Atlas> value) {
    atlas = AssetRef<Atlas>(std::move(value));
    Changed();
}

void UISprite::SetSprite(const String& value) {
    if (sprite == value) return;
    sprite = value;
    Changed();
}

void UISprite::MakePixelPerfect() {
    const AtlasSprite* found = HasPicture() ? GetAtlas()->Find(sprite) : nullptr;
    // A name the atlas doesn't have leaves the size as it was.
    if (found) SetSize(int(std::lround(found->size.x)), int(std::lround(found->size.y)));
}

void UISprite::SetCustomBorder(Vec4 value) {
    customBorder = value;
    Changed();
}
void UISprite::SetFillAmount(float value) {
    // Clamped before the comparison, so 1.5 on a full sprite changes nothing.
    value = Clamp01(value);
    if (fillAmount == value) return;
    fillAmount = value;
    Changed();
}
void UISprite::SetFillDirection(FillDirection value) {
    fillDirection = value;
    Changed();
}
void UISprite::SetGray(bool value) {
    if (gray == value) return;
    gray = value;
    Changed();
}

void UISprite::Prepare() {
    // The strip is the one the last Draw noted. When the atlas answers no for it, the widget
    // counts as changed.
    if (const Ptr<Atlas>& from = GetAtlas(); from && strip.filling != 0 && !from->Use(strip)) Changed();
}

/// In a small window a line of one unit is thinner than a pixel, and every second one would fall between two of them.
static Rect AtLeastAPixel(const Rect& place, float pixelsPerUnit) {
    // An empty rectangle stays empty instead of growing into a visible line.
    if (place.width <= 0 || place.height <= 0 || pixelsPerUnit <= 0) return place;
    const float wide = std::max(place.width, 1 / pixelsPerUnit), high = std::max(place.height, 1 / pixelsPerUnit);
    return {place.x - (wide - place.width) / 2, place.y - (high - place.height) / 2, wide, high};
}

/// A frame's outer line is one unit wide: between two pixels of a small window it would be lost. What turns or grows isn't bound to them.
static Rect OnWholePixels(const Rect& place, const Mat4& m, const PixelGrid& pixels) {
    const auto isOne = [](float scale) { return std::abs(scale * UnitsPerWorld - 1) < 1e-3f; };
    if (!isOne(m.m[0]) || !isOne(m.m[5]) || m.m[1] != 0 || pixels.perUnit <= 0) return place;
    const float x = m.m[12] * UnitsPerWorld, y = m.m[13] * UnitsPerWorld;
    // The edges are fitted in the interface's coordinates and then brought back to the object's.
    // Each goes to a pixel edge by itself, so the size can change a little along with the place.
    const float left = pixels.EdgeX(x + place.x) - x, right = pixels.EdgeX(x + place.x + place.width) - x;
    const float lower = pixels.EdgeY(y + place.y) - y, upper = pixels.EdgeY(y + place.y + place.height) - y;
    return {left, lower, right - left, upper - lower};
}

void UISprite::Draw(UIQuads& quads) {
    const Ptr<Atlas>& from = GetAtlas();
    const AtlasSprite* found = from && !sprite.empty() ? from->Find(sprite) : nullptr;
    // Noted before the early return: a sprite with nothing filled keeps its strip for Prepare, and
    // a name without a match clears the old one.
    strip = found ? found->strip : AtlasStrip();
    if (!found || fillAmount <= 0) return;
    const UISystem& system = GetWorld().Service<UISystem>();
    Rect widget = AtLeastAPixel(LocalRect(), system.PixelsPerUnit());
    if (!found->whole && !found->border.IsNone())
        widget = OnWholePixels(widget, Object().WorldMatrix(), {system.WindowSize(), system.PixelsPerUnit()});
    SpriteQuad cut[9];
    const int count = found->Cut(widget, cut, {customBorder.x, customBorder.y, customBorder.z, customBorder.w});
    for (int i = 0; i < count; ++i) {
        Rect place = cut[i].place, uv = cut[i].uv;
        if (!Fill(widget, fillAmount, fillDirection, place, uv)) continue;
        if (mirrored) {
            // Reflected about the widget's middle: in a widget from 0 to 100, a piece from 10 to
            // 30 goes to 70 to 90. As this comes after Fill, a horizontal fill changes sides too.
            place.x = 2 * widget.x + widget.width - place.x - place.width;
            // A negative width reads the texture from right to left.
            uv = {uv.x + uv.width, uv.y, -uv.width, uv.height};
        }
        quads.Add(from->PageTexture(found->page), place, uv, Tint(), gray ? UiShader::Gray : UiShader::Picture);
    }
}

// ---- textures ----

TextureAsset::~TextureAsset() {
    if (renderer && texture) renderer->Release(texture);
}

void UITexture::SetPicture(Ptr<TextureAsset> value) {
    picture = AssetRef<TextureAsset>(std::move(value));
    // Draw prefers a texture that was set directly, so it has to go for the new picture to show.
    texture = {};
    Changed();
}
void UITexture::SetPicture(const String& path) {
    if (picture.Path() == path) return;
    picture = AssetRef<TextureAsset>(path);
    texture = {};
    Changed();
}
void UITexture::SetTexture(Texture value) {
    // Goes before the picture in Draw; an empty one lets the picture show again.
    texture = value;
    Changed();
}
void UITexture::SetBorder(Vec4 value, float scale) {
    border = value;
    borderScale = scale;
    Changed();
}
void UITexture::SetBorderOffset(Vec2 value) {
    borderOffset = value;
    Changed();
}
void UITexture::SetFillAmount(float value) {
    fillAmount = Clamp01(value);
    Changed();
}

void UITexture::Draw(UIQuads& quads) {
    const Texture shown = texture ? texture : picture.Get() ? picture.Get()->texture : Texture();
    if (!shown || fillAmount <= 0) return;
    const Rect widget = LocalRect();
    // Without a picture the widget's own size stands in, so `covers` finds equal proportions and
    // cuts nothing off.
    const Vec2 size = picture.Get() ? picture.Get()->size : Vec2{widget.width, widget.height};
    // A picture with a border is finished in this branch; `uvRect`, `covers` and `round` are for
    // those without one.
    if (!(border == Vec4()) && size.x > 0 && size.y > 0) {
        AtlasSprite sliced;  // the whole picture as a sprite with a border
        sliced.size = sliced.pageSize = size;
        sliced.onPage = {0, 0, size.x, size.y};
        const float s = borderScale;
        SpriteQuad cut[9];
        const int count = sliced.Cut(widget, cut, {border.x * s, border.y * s, border.z * s, border.w * s});
        for (int i = 0; i < count; ++i) {
            Rect uv = cut[i].uv;
            // The offset is in the picture's pixels and uv in shares of it: 16 on a picture 64
            // wide shifts by 0.25.
            uv.x += borderOffset.x / size.x;
            uv.y += borderOffset.y / size.y;
            quads.Add(shown, cut[i].place, uv, Tint(), shader);
        }
        return;
    }
    Rect place = widget, uv = uvRect;
    if (covers && widget.height > 0 && size.y > 0) {
        const float theirs = size.x / size.y, ours = widget.width / widget.height;
        // Cuts off what is too wide, equally on both sides: a picture of 200 by 100 on a square
        // widget shows half its width, starting a quarter in.
        if (theirs > ours) uv = {uv.x + uv.width * (1 - ours / theirs) / 2, uv.y, uv.width * ours / theirs, uv.height};
        else uv = {uv.x, uv.y + uv.height * (1 - theirs / ours) / 2, uv.width, uv.height * theirs / ours};
    }
    if (round) DrawRound(quads, shown, place, uv);
    else if (Fill(widget, fillAmount, FillDirection::Right, place, uv)) quads.Add(shown, place, uv, Tint(), shader);
}

/// Upright strips. Their ends are straight, so a ring should lie over the edge.
void UITexture::DrawRound(UIQuads& quads, Texture shown, const Rect& place, const Rect& uv) const {
    constexpr int Strips = 24;
    const auto point = [&](float x, float y, Vec2& corner, Vec2& at) {  // shares from the middle, y up
        corner = {place.x + place.width * (0.5f + x / 2), place.y + place.height * (0.5f + y / 2)};
        // Minus for y, because uv runs down from the picture's top while the place runs up.
        at = {uv.x + uv.width * (0.5f + x / 2), uv.y + uv.height * (0.5f - y / 2)};
    };
    Vec2 corners[4], uvs[4];
    for (int i = 0; i < Strips; ++i) {
        // Goes from the left end, at Pi, to the right end, at 0. Equal angles make the strips
        // narrower towards the sides, where the edge is steepest; the outermost two end in a
        // point.
        const float left = Pi * float(Strips - i) / Strips, right = Pi * float(Strips - i - 1) / Strips;
        point(std::cos(left), std::sin(left), corners[0], uvs[0]);
        point(std::cos(right), std::sin(right), corners[1], uvs[1]);
        point(std::cos(right), -std::sin(right), corners[2], uvs[2]);
        point(std::cos(left), -std::sin(left), corners[3], uvs[3]);
        quads.Add(shown, corners, uvs, Tint(), shader);
    }
}

}  // namespace engine
