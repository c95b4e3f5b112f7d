#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Math.h"
#include "engine/text/FontSet.h"

namespace engine {

enum class TextAlignment : int32_t { Automatic, Left, Center, Right, Justified };
const EnumType* EnumNames(const TextAlignment*);

struct TextOptions {
    FontStyle font = FontStyle::Text;
    float size = 20;
    float lineHeight = 1.3f;  // times the size; 1.4 at least between lines with Korean, Japanese or Chinese
    float letterSpacing = 0;  // units
    float width = 0;          // where lines end; 0: nowhere
    int maxLines = 0;         // 0: any number; the last one then ends with "…"
    TextAlignment alignment = TextAlignment::Left;
    bool markup = true;   // [RRGGBB]…[-], [b]…[/b], [url=…]…[/url], [c]…[/c]; "[[" is a plain bracket
    bool places = false;  // also keeps where each character stands: for fields
    friend bool operator==(const TextOptions&, const TextOptions&) = default;
};

/// A text with its glyphs in place. Needs no renderer: sizes are known at once.
class TextLayout {
public:
    struct Glyph {
        int face;
        uint32_t id;
        Vec2 at;             // origin on the line; x from the left, y down from the top
        uint32_t character;  // index among the visible characters
        int32_t color = -1;  // in `colors`; -1: the label's own
    };
    struct Line {
        uint32_t firstGlyph, glyphCount;
        uint32_t firstCharacter, characterCount;
        float width, baseline;
    };
    struct Link {
        std::string address;
        Rect place;  // y down from the top
    };

    void Set(std::string_view text, const TextOptions& options);

    Vec2 Size() const { return size; }
    const std::vector<Glyph>& Glyphs() const { return glyphs; }
    const std::vector<Line>& Lines() const { return lines; }
    float LineHeight() const { return lineHeight; }  // units
    const std::vector<Color>& Colors() const { return colors; }
    int CharacterCount() const { return characterCount; }
    bool IsCut() const { return cut; }
    bool IsWordParted() const { return parted; }  // one was longer than a line
    /// How many characters the lines hold; those under the "…" of a cut text count too.
    int FittingCharacters() const { return fitting; }
    /// The address of the link at a place, or "".
    std::string_view LinkAt(Vec2 place) const;

    // ---- with TextOptions::places ----
    /// The upper left corner of a character, or of the one that would come next.
    Vec2 PlaceOf(int character) const { return places[size_t(character)]; }
    /// The character before which a touch there puts the caret.
    int CharacterAt(Vec2 place) const;

private:
    std::vector<Glyph> glyphs;
    std::vector<Line> lines;
    std::vector<Color> colors;
    std::vector<Link> links;
    std::vector<Vec2> places;
    float lineHeight = 0;
    Vec2 size;
    int characterCount = 0, fitting = 0;
    bool cut = false, parted = false;
};

/// What players have written, so that none of it is taken for markup.
String EscapeMarkup(std::string_view text);
/// The visible characters alone.
String StripMarkup(std::string_view text);
/// The next character of UTF-8 text; damaged bytes read as U+FFFD.
uint32_t NextCharacter(std::string_view text, size_t& at);
void AppendCharacter(std::string& text, uint32_t character);

}  // namespace engine
