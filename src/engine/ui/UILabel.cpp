/*
 * Lays a text out for its widget, draws its glyphs as quads and can let them appear one after
 * another. Setters clear laidOut, and the next call of Layout() runs Relayout, which shrinks, cuts
 * or resizes as overflow says. Prepare looks after the atlas strips, the font version, the scale
 * and the typing clock, and calls Changed or TextChanged when one of them has moved on. Draw works
 * from the cached layout and notes in strips where its glyphs came from, for the next Prepare to
 * go through.
 */
#include "engine/ui/UILabel.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/ShortNumber.h"
#include "engine/text/TextSpacing.h"
#include "engine/ui/PixelGrid.h"
#include "engine/ui/UISystem.h"

namespace engine {

RECORD_ENUM(TextOverflow, Shrink, Clamp, ResizeFreely, ResizeHeight)
MEMBERS(UILabel, text, font, fontSize, lineHeight, letterSpacing, alignment, overflow, maxLines, markup, outlineColor, outlineWidth, Typed)
METHODS(UILabel, SetText, FinishTyping)

void UILabel::OnEnable() {
    UIWidget::OnEnable();
    laidOut = false;
    Layout();
}

void UILabel::TextChanged() {
    laidOut = false;
    Changed();
    // For these two the widget's size follows from the text, so it can't wait until somebody asks
    // for the layout.
    if (overflow == TextOverflow::ResizeFreely || overflow == TextOverflow::ResizeHeight) Layout();
}

void UILabel::SetText(const String& value) {
    if (text == value) return;
    text = value;
    TextChanged();
}
void UILabel::SetFontSize(float value) {
    if (fontSize == value) return;
    fontSize = value;
    TextChanged();
}
void UILabel::SetAlignment(TextAlignment value) {
    alignment = value;
    TextChanged();
}
void UILabel::SetOverflow(TextOverflow value) {
    overflow = value;
    TextChanged();
}
void UILabel::SetMaxLines(int value) {
    maxLines = value;
    TextChanged();
}
void UILabel::SetMarkup(bool value) {
    markup = value;
    TextChanged();
}
void UILabel::SetLetterSpacing(float value) {
    letterSpacing = value;
    TextChanged();
}

void UILabel::SizeChanged() {
    // Relayout itself sets the size of a resizing label; the layout it has just made must stay
    // valid then.
    if (!resizing) laidOut = false;
}

const TextLayout& UILabel::Layout() const {
    if (!laidOut) Relayout();
    return layout;
}

float UILabel::PrintedFontSize() const {
    Layout();
    return printedSize;
}

TextOptions UILabel::Options() const {
    TextOptions o;
    o.font = font;
    o.size = fontSize;
    o.lineHeight = lineHeight;
    o.letterSpacing = letterSpacing;
    o.markup = markup;
    o.maxLines = maxLines;
    // Automatic takes the column of the pivot: the remainder by 3 is 0 for left, 1 for centre, 2
    // for right. A pivot of 5 gives 5 % 3 = 2, so Right.
    o.alignment = alignment != TextAlignment::Automatic ? alignment
                  : int(pivot) % 3 == 1                 ? TextAlignment::Center
                  : int(pivot) % 3 == 2                 ? TextAlignment::Right
                                                        : TextAlignment::Left;
    if (overflow != TextOverflow::ResizeFreely) o.width = float(width);
    return o;
}

/// A word that is longer than its line stands out a little, or ends with "…". Only what has more words parts a very long one.
static void KeepWordsWhole(TextLayout& layout, std::string_view text, TextOptions& o) {
    // Tries a fifth more width first. With room 100 the text is laid out at 120; if no word is
    // parted there and the longest line takes 112, the width becomes 112, and never less than the
    // room.
    constexpr float Most = 1.2f;
    const float room = o.width;
    o.width = room * Most;
    layout.Set(text, o);
    if (!layout.IsWordParted()) o.width = std::max(room, layout.Size().x);
    else {
        // Even the wider try parts a word, so the text goes back to its room. A single word of up
        // to 24 characters is then held to one line, which cuts it instead of parting it.
        o.width = room;
        constexpr int LongestName = 24;  // some write whole sentences without a blank
        if (text.find_first_of(" \n") == text.npos && layout.CharacterCount() <= LongestName) o.maxLines = 1;
    }
    layout.Set(text, o);
}

void UILabel::Relayout() const {
    // Set before the work, so that a call of Layout() while SetSize runs below gets this layout
    // and doesn't start another.
    laidOut = true;
    TextOptions o = Options();
    printedSize = o.size;
    layout.Set(text.View(), o);

    if (overflow == TextOverflow::ResizeFreely || overflow == TextOverflow::ResizeHeight) {
        if (overflow == TextOverflow::ResizeFreely && o.alignment != TextAlignment::Left && layout.Lines().size() > 1) {
            o.width = layout.Size().x;  // shorter lines find their place in the longest
            layout.Set(text.View(), o);
        }
        // Layout() is const for its callers, but a resizing label must change its own size here.
        // The flag around SetSize keeps SizeChanged from dropping the layout.
        auto& self = const_cast<UILabel&>(*this);
        self.resizing = true;
        // Rounded up, as a text 100.2 wide wouldn't fit into 100. ResizeHeight keeps the width it
        // was given.
        self.SetSize(overflow == TextOverflow::ResizeFreely ? int(std::ceil(layout.Size().x)) : width, int(std::ceil(layout.Size().y)));
        self.resizing = false;
        return;
    }
    // The line height may stand out a little; letters may not.
    const auto fits = [&] {
        // The space between line height and font size may hang out below: with size 20 and a line
        // height of 26, one line still fits into a height of 20, because 26 <= 20 + 6 + 0.5.
        return layout.Size().x <= float(width) + 0.5f && layout.Size().y <= float(height) + layout.LineHeight() - o.size + 0.5f &&
               !layout.IsCut();
    };
    if (overflow == TextOverflow::Shrink) {
        constexpr float Smallest = 18;  // below that nobody reads it on a phone: better a few letters less
        // Each step takes one off the size and lays out anew. A font size of 18 or less isn't
        // shrunk at all, and a broken one may end a little below: 18.5 becomes 17.5.
        while ((!fits() || layout.IsWordParted()) && o.size > Smallest) {
            o.size -= 1;
            layout.Set(text.View(), o);
        }
        printedSize = o.size;
        // But a number that is cut is another number.
        if ((!fits() || layout.IsWordParted()) && ShortNumber::Is(text.View())) {
            // The short form is tried within the width, then without one. Both ways return before
            // the cutting below, which could drop digits.
            layout.Set(ShortNumber::In(text.View()).View(), o);
            if (!layout.IsWordParted() && !layout.IsCut()) return;
            o.width = 0;  // it stands out a little
            layout.Set(ShortNumber::In(text.View()).View(), o);
            return;
        }
        // Takes the options by reference: the width and line limit it settles on are used again by
        // the cutting below.
        if (layout.IsWordParted()) KeepWordsWhole(layout, text.View(), o);
    }
    if (!fits()) {
        // Lines that the height holds, at least one. Height 50, line height 26 and size 20 give
        // (50 + 6 + 0.5) / 26 = 2.17, so 2. A smaller maxLines still counts.
        const int room = std::max(1, int((float(height) + layout.LineHeight() - o.size + 0.5f) / layout.LineHeight()));
        o.maxLines = o.maxLines > 0 ? std::min(o.maxLines, room) : room;
        layout.Set(text.View(), o);
        if (layout.IsCut() && o.width > float(width)) {  // only whole words may stand out
            o.width = float(width);
            layout.Set(text.View(), o);
        }
    }
}

// Measures with a layout of its own, so the label stays as it is. It goes by the full font size,
// not the shrunk one, and by the widget's width even where Options leaves that out.
int UILabel::CharactersThatFit(const String& candidate) const {
    TextOptions o = Options();
    o.width = float(width);
    const int lines = std::max(1, int((float(height) + 0.5f) / (fontSize * lineHeight + TextSpacing::yOffset)));
    o.maxLines = maxLines > 0 ? std::min(maxLines, lines) : lines;
    TextLayout trial;
    trial.Set(candidate.View(), o);
    return trial.FittingCharacters();
}

Vec2 UILabel::TextOrigin() const {
    // Pivots decide where a text stands in a taller widget.
    const Rect rect = LocalRect();
    // The spare height is shared out by the pivot: a text 40 high in a widget of 100 starts 30
    // below the top when the pivot's y share is 0.5. A text that is too wide stands out on the
    // side away from its alignment, or half on either side when centred.
    const float spare = rect.height - Layout().Size().y, outstanding = std::max(0.0f, Layout().Size().x - rect.width);
    const TextAlignment side = Options().alignment;
    const float left = side == TextAlignment::Right ? outstanding : side == TextAlignment::Center ? outstanding / 2 : 0;
    return {rect.x - left, rect.y + rect.height - std::floor(spare * (1 - PivotOffset(pivot).y))};
}

std::string_view UILabel::LinkAt(Vec2 p) const {
    const Vec2 origin = TextOrigin();
    // A widget's y runs upwards, a layout's y downwards from the text's top, so y is turned round.
    return Layout().LinkAt({p.x - origin.x, origin.y - p.y});
}

// ---- typewriter ----

void UILabel::Type(float charactersPerSecond) {
    typed = 0;
    typingSpeed = charactersPerSecond;
    typingSince = GetWorld().Clock().unscaledTime;
    Changed();
}

void UILabel::FinishTyping() {
    if (typed < 0) return;
    // Cleared before the event, so that a listener may call Type() again without its start being
    // overwritten.
    typed = -1;
    Changed();
    Typed();
}

/// How much larger than written an object is seen. Letters of what is larger than most would fill the pages of all others.
static float Enlargement(const GameObject& object) {
    constexpr float Steps = 64, Most = 3;
    const Mat4& m = object.WorldMatrix();
    // Rounded to 64ths, so that tiny changes of the matrix don't count as another scale: 1.01
    // becomes 65 / 64. Only one axis is measured.
    return std::min(Most, std::round(Length({m.m[4], m.m[5], m.m[6]}) * UnitsPerWorld * Steps) / Steps);
}

void UILabel::Prepare() {
    if (GlyphAtlas* const atlas = *GlyphAtlas::current)
        for (const AtlasStrip strip : strips)
            if (!atlas->Pages().Use(strip)) Changed();
    // The sum changes when either version goes up. Glyph sizes may differ then, so the whole
    // layout is made anew.
    if (const uint32_t version = FontSet::Instance().Version() + TextSpacing::version; version != fontVersion) {
        fontVersion = version;
        TextChanged();
    }
    const float usual = GetWorld().Service<UISystem>().PixelsPerUnit(), scale = usual * Enlargement(Object());
    // Nothing is drawn yet, so the scale may be taken at once, but not below the usual one.
    if (strips.empty()) pixelScale = std::max(usual, scale);  // what opens is small at first
    // Each frame of a popup that opens would draw all of its letters anew.
    else if (scale > 0 && scale != pixelScale && std::exchange(seenScale, scale) == scale) {
        // Reached when two frames in a row saw the same new scale: with 1, 1.5, 2, 2 only the last
        // one gets here. Zero is kept out, since Draw divides by pixelScale.
        pixelScale = scale;
        Changed();
    }
    if (typed < 0) return;
    const int before = int(typed);
    typed = typingSpeed * float(GetWorld().Clock().unscaledTime - typingSince);
    // typed grows in fractions, but only whole characters show: 20 a second give 5.2 after 0.26
    // seconds, so characters 0 to 4 are drawn. In between there is nothing to change.
    if (int(typed) >= Layout().CharacterCount()) FinishTyping();
    else if (int(typed) != before) Changed();
}

// ---- drawing ----

void UILabel::Draw(UIQuads& quads) {
    GlyphAtlas* atlas = *GlyphAtlas::current;
    if (!atlas || text.empty()) return;
    // Must come before the glyphs are read: TextOrigin goes through Layout(), while the loop below
    // uses the layout member directly.
    const Vec2 origin = TextOrigin();
    const Vec3 world = Object().WorldMatrix().Point({origin.x, origin.y, 0}) * UnitsPerWorld;
    const UISystem& system = GetWorld().Service<UISystem>();
    const float scale = system.PixelsPerUnit(), larger = pixelScale / scale;
    const Vec2 middle = PixelGrid(system.WindowSize(), scale).middle;
    // Letters stand on whole pixels, counted from the window's middle.
    const auto draw = [&](float outline, Color tint, Vec2 shift, bool own) {
        for (const TextLayout::Glyph& g : layout.Glyphs()) {
            if (typed >= 0 && g.character >= uint32_t(typed)) break;
            const float x = world.x * scale + (g.at.x + shift.x) * pixelScale + middle.x,
                        y = world.y * scale - (g.at.y + shift.y) * pixelScale + middle.y;
            const GlyphAtlas::Place place = atlas->Get(g.face, g.id, printedSize * pixelScale, x, outline * pixelScale);
            if (!place.texture) continue;
            if (std::find(strips.begin(), strips.end(), place.strip) == strips.end()) strips.push_back(place.strip);
            const float left = std::floor(x) + place.offset.x - middle.x, up = std::floor(y + 0.5f) - place.offset.y - middle.y;
            Color c = tint;
            // Colours from markup apply to the letters themselves; outline passes keep the
            // outline's colour.
            if (!own && g.color >= 0) c = layout.Colors()[size_t(g.color)];
            // Back from whole pixels into units below this object: divided by scale, taken
            // relative to the origin's place in the world, then freed of the object's own
            // enlargement.
            quads.Add(place.texture,
                      {(left / scale - world.x) / larger + origin.x, ((up - place.size.y) / scale - world.y) / larger + origin.y,
                       place.size.x / pixelScale, place.size.y / pixelScale},
                      place.uv, c);
        }
    };
    strips.clear();
    if (outlineColor.a > 0) {
        // The outline is added before the letters, once moved down by its width as a shadow and
        // once in place.
        draw(outlineWidth, outlineColor, {0, outlineWidth}, true);
        draw(outlineWidth, outlineColor, {}, true);
    }
    draw(0, Tint(), {}, false);
}

}  // namespace engine
