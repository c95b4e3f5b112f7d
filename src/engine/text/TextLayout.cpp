/*
 * Turns a text with tags into placed glyphs, lines and links. Set runs the steps in a fixed order:
 * Scanner makes characters, Shape gives them glyphs and widths, BreakLines divides them into
 * spans, EvenLines or AccompanyLastWord may move the breaks, and SetSpan places each line. The
 * steps hand their results on in the shared `shop`, where a character's index is the common key:
 * glyph clusters, widths and spans all refer to it. CharacterAt and LinkAt then answer from what
 * Set stored in the layout.
 */
#include "engine/text/TextLayout.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/record/Record.h"
#include "engine/text/TextSpacing.h"

namespace engine {

RECORD_ENUM(TextAlignment, Automatic, Left, Center, Right, Justified)

uint32_t NextCharacter(std::string_view text, size_t& at) {
    // Reads 0 behind the end, which is no continuation byte, so a sequence that is cut off ends as
    // 0xFFFD.
    const auto byte = [&](size_t i) { return i < text.size() ? uint32_t(static_cast<unsigned char>(text[i])) : 0u; };
    const uint32_t first = byte(at++);
    if (first < 0x80) return first;
    // 0 for bytes that can't begin a character: continuation bytes, and 0xC0 and 0xC1, which could
    // only begin forms that are too long.
    const int more = first >= 0xF0 && first < 0xF8 ? 3 : first >= 0xE0 ? 2 : first >= 0xC2 ? 1 : 0;
    if (!more || first >= 0xF8) return 0xFFFD;
    // The mask leaves the first byte's share of the bits: C3 A9 gives 3, then 3 << 6 | 0x29 =
    // 0xE9.
    uint32_t c = first & (0x3Fu >> more);
    for (int i = 0; i < more; ++i) {
        // `at` stays on the byte that doesn't fit, so the next call reads it as a beginning and no
        // good character is swallowed.
        if ((byte(at) & 0xC0) != 0x80) return 0xFFFD;
        c = c << 6 | (byte(at++) & 0x3F);
    }
    const bool isLonger = c < (more == 3 ? 0x10000u : more == 2 ? 0x800u : 0x80u);  // than it has to be
    const bool isHalf = c >= 0xD800 && c < 0xE000;                                  // of a character in UTF-16
    return isLonger || isHalf || c > 0x10FFFF ? 0xFFFD : c;
}

// The way back from NextCharacter: 0xE9 becomes C3 A9. Expects a code up to 0x10FFFF.
void AppendCharacter(std::string& text, uint32_t c) {
    if (c < 0x80) text += char(c);
    else if (c < 0x800) (text += char(0xC0 | c >> 6)) += char(0x80 | (c & 63));
    else if (c < 0x10000) ((text += char(0xE0 | c >> 12)) += char(0x80 | (c >> 6 & 63))) += char(0x80 | (c & 63));
    else (((text += char(0xF0 | c >> 18)) += char(0x80 | (c >> 12 & 63))) += char(0x80 | (c >> 6 & 63))) += char(0x80 | (c & 63));
}

namespace {

struct Character {
    uint32_t code;
    FontStyle font;
    // Index into the colours that Run fills, or -1 for none.
    int32_t color;
    // Index into `addresses`, or -1 outside of links.
    int32_t link;
};

/// Reads the text with its tags. An unclosed tag holds to the end; what is no tag stays as it is.
struct Scanner {
    std::vector<Character> characters;
    // Views into the text given to Run, so they hold no longer than it does.
    std::vector<std::string_view> addresses;

    void Run(std::string_view text, FontStyle font, bool markup, std::vector<Color>& colors) {
        characters.clear();
        addresses.clear();
        open.clear();
        colors.clear();
        // The state that tags change; each character gets a copy of it as it stands.
        Character now{0, font, -1, -1};
        const auto add = [&](uint32_t code) {
            now.code = code;
            characters.push_back(now);
        };
        for (size_t at = 0; at < text.size();) {
            if (markup && text[at] == '[') {
                if (at + 1 < text.size() && text[at + 1] == '[') {
                    at += 2;
                    add('[');
                    continue;
                }
                const size_t end = text.find(']', at);
                // If Tag refuses, nothing has changed and the bracket is read below as a plain
                // character.
                if (end != std::string_view::npos && Tag(text.substr(at + 1, end - at - 1), font, now, colors)) {
                    at = end + 1;
                    continue;
                }
            }
            const uint32_t code = NextCharacter(text, at);
            // Other control characters are left out, a carriage return among them.
            if (code >= ' ' || code == '\n') add(code);
            else if (code == '\t') add(' ');
        }
    }

private:
    // A stack of indices: "[-]" returns to the colour that was open before, or to none.
    std::vector<int32_t> open;  // colours

    bool Tag(std::string_view tag, FontStyle font, Character& now, std::vector<Color>& colors) {
        if (tag == "-") {
            if (!open.empty()) open.pop_back();
            now.color = open.empty() ? -1 : open.back();
        } else if (tag == "b") {
            // A base font other than Text stays as it is, also within "[b]".
            if (font == FontStyle::Text) now.font = FontStyle::Bold;
        } else if (tag == "/b") {
            now.font = font;
        } else if (tag == "c" || tag == "/c" || tag == "i" || tag == "/i") {
            // Colours are always as written, and nothing is slanted.
        } else if (tag == "/url") {
            now.link = -1;
        } else if (tag.starts_with("url=")) {
            now.link = int32_t(addresses.size());
            addresses.push_back(tag.substr(4));
        } else {
            // Six or eight hexadecimal digits are a colour, and so is a word like "[facade]"; it
            // has to be written with "[[" to be seen.
            if (tag.size() != 6 && tag.size() != 8) return false;
            uint32_t value = 0;
            for (const char c : tag) {
                const int digit = c >= '0' && c <= '9' ? c - '0' : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10 : -1;
                if (digit < 0) return false;
                value = value << 4 | uint32_t(digit);
            }
            now.color = int32_t(colors.size());
            open.push_back(now.color);
            colors.push_back(tag.size() == 6 ? Color::Rgb(value) : Color::Rgba(value));
        }
        return true;
    }
};

constexpr uint32_t SoftHyphen = 0xAD;

bool IsHangul(uint32_t c) { return (c >= 0xAC00 && c <= 0xD7A3) || (c >= 0x1100 && c <= 0x11FF) || (c >= 0x3130 && c <= 0x318F); }

/// Chinese and Japanese signs, between which a line may end.
bool IsSign(uint32_t c) {
    return (c >= 0x2E80 && c <= 0x312F) || (c >= 0x3190 && c <= 0x9FFF) || (c >= 0xF900 && c <= 0xFAFF) || (c >= 0xFF00 && c <= 0xFFEF) ||
           (c >= 0x20000 && c <= 0x3FFFF);
}

bool MayNotStart(uint32_t c) {  // closing marks stay with what they close
    static constexpr char32_t Marks[] =
        U"!%),.:;?]}¢°’”‰′″℃、。々〉》」』】〕〗〞〟ぁぃぅぇぉっゃゅょゎ゛゜ゝゞァィゥェォッャュョヮヵヶ・ーヽヾ！％），．：；？］｝～…";
    return std::u32string_view(Marks).find(char32_t(c)) != std::u32string_view::npos;
}
bool MayNotEnd(uint32_t c) {
    static constexpr char32_t Marks[] = U"([{£¥‘“〈《「『【〔〖〝（［｛￡￥";
    return std::u32string_view(Marks).find(char32_t(c)) != std::u32string_view::npos;
}

/// French sets these apart from the word that they end.
bool FollowsItsSpace(uint32_t c) { return c == ':' || c == ';' || c == '!' || c == '?' || c == 0xBB; }

bool MayBreakAfter(uint32_t c, uint32_t next) {
    // The break comes behind the last of several spaces, so that no line begins with one.
    if (next == ' ') return false;
    if (c == ' ' && FollowsItsSpace(next)) return false;
    if (c == ' ' || c == 0x3000 || c == 0x200B || c == SoftHyphen) return true;
    // Not before a digit or another dash: "-5", "2010-2015" and "--" stay together, while
    // "well-known" may part behind its hyphen.
    if (c == '-' || c == 0x2013 || c == 0x2014) return next != c && next != '-' && !(next >= '0' && next <= '9');
    if (!IsSign(c) && !IsSign(next)) return false;
    // Between Hangul and signs there is no break, so Korean parts at its spaces and not within
    // words.
    return !IsHangul(c) && !IsHangul(next) && !MayNotStart(next) && !MayNotEnd(c) && next != 0xA0 && c != 0xA0;
}

// These take up their width in a line, but no glyph is put out for them.
bool IsBlank(uint32_t c) { return c == ' ' || c == 0xA0 || c == 0x3000 || c == 0x200B || c == SoftHyphen; }

/// What one layout needs on its way, kept for the next: texts are laid out on the main thread, one after the other.
struct Workshop {
    struct Run {
        int face;
        uint32_t firstGlyph;
    };
    struct Span {
        // Characters from `first` up to but not including `end`. A line break itself belongs to no
        // span.
        size_t first, end;
        bool hard;  // ends where the text says so
    };
    Scanner scan;
    std::vector<FontSet::Glyph> glyphs;   // of the whole text; clusters count its characters
    // `starts` has one entry more than there are characters, so the glyphs of character i are
    // those from starts[i] up to starts[i + 1].
    std::vector<uint32_t> codes, starts;  // first glyph of each character
    std::vector<float> widths;            // of each character
    std::vector<Run> runs;
    std::vector<Span> spans;
    std::vector<FontSet::Glyph> extra;  // the "…" or hyphen at a line's end
};
// Each Set overwrites it, so nothing here may be kept beyond one call, and a Set within another
// would destroy the outer one's work.
Workshop shop;

/// Glyphs and widths of all characters, run by run.
void Shape(const TextOptions& o) {
    FontSet& fonts = FontSet::Instance();
    const std::vector<Character>& chars = shop.scan.characters;
    const size_t count = chars.size();
    shop.glyphs.clear();
    shop.runs.clear();
    shop.codes.resize(count);
    shop.starts.resize(count + 1);
    shop.widths.assign(count, 0.0f);
    for (size_t i = 0; i < count;) {
        // A line break has no glyph and no width, and its range in `starts` is empty.
        if (chars[i].code == '\n') {
            shop.starts[i++] = uint32_t(shop.glyphs.size());
            continue;
        }
        const int face = fonts.FaceFor(chars[i].font, chars[i].code);
        size_t end = i;
        // A run goes on while font and face stay the same. Spaces join whatever run they follow,
        // so they don't split it. The first character is taken untested, which makes sure that the
        // loop moves on.
        do {
            const uint32_t code = chars[end].code;
            // Replaced one for one, so that clusters still count characters; the visible hyphen
            // comes from ShapeExtra.
            shop.codes[end++] = code == SoftHyphen ? 0x200B : code;
        } while (end < count && chars[end].code != '\n' && chars[end].font == chars[i].font &&
                 (chars[end].code == ' ' || fonts.FaceFor(chars[end].font, chars[end].code) == face));
        size_t glyph = shop.glyphs.size();
        shop.runs.push_back({face, uint32_t(glyph)});
        fonts.Shape(face, shop.codes.data() + i, end - i, shop.glyphs, o.letterSpacing != 0);
        size_t character = i;
        for (; glyph < shop.glyphs.size(); ++glyph) {
            FontSet::Glyph& g = shop.glyphs[glyph];
            // Shaping counts clusters from the run's beginning; from here on they count from the
            // text's.
            g.cluster += uint32_t(i);
            // Also fills in characters that have no glyph of their own. If one glyph stands for
            // characters 0 and 1 and the next has cluster 2, starts becomes 0, 1, 1, and character
            // 1 has an empty range. Clusters must not decrease for this to work.
            for (; character <= g.cluster; ++character) shop.starts[character] = uint32_t(glyph);
            // From parts of the font size to pixels. Marks without an advance get no spacing, or
            // they would drift from their letter.
            g.advance = g.advance * o.size + (g.advance > 0 ? o.letterSpacing : 0);
            shop.widths[g.cluster] += g.advance;
        }
        for (; character < end; ++character) shop.starts[character] = uint32_t(glyph);
        i = end;
    }
    shop.starts[count] = uint32_t(shop.glyphs.size());
}

/// A Korean number word stays with what it counts, and a "not" with its verb: a line that ends in "한" reads as if something were missing,
/// and a verb alone says the opposite.
bool CountsWhatFollows(const std::vector<Character>& chars, size_t space) {
    static constexpr std::u32string_view Words[] = {U"한",   U"두",   U"세",   U"네", U"몇", U"다섯", U"여섯",
                                                    U"일곱", U"여덟", U"아홉", U"열", U"안", U"못"};
    if (chars[space].code != ' ' || space == 0 || !IsHangul(chars[space - 1].code)) return false;
    return std::ranges::any_of(Words, [&](std::u32string_view word) {
        const size_t length = word.size();
        // The word has to stand alone: in "또한 " another syllable comes before "한", so the line may
        // end there.
        if (space < length || (space > length && IsHangul(chars[space - length - 1].code))) return false;
        return std::equal(word.begin(), word.end(), chars.begin() + ptrdiff_t(space - length),
                          [](char32_t wanted, const Character& c) { return wanted == c.code; });
    });
}

/// True when a word had to be parted anywhere.
bool BreakLines(const TextOptions& o, float hyphen) {
    bool parted = false;
    const std::vector<Character>& chars = shop.scan.characters;
    // The spacing behind a line's last letter isn't seen and may reach over the edge; the small
    // rest absorbs rounding. Without a width nothing wraps.
    const float room = o.width > 0 ? o.width + o.letterSpacing + 0.01f : 1e9f;
    shop.spans.clear();
    for (size_t first = 0;;) {
        float width = 0;
        size_t i = first, lastBreak = 0;
        for (; i < chars.size() && chars[i].code != '\n'; ++i) {
            width += shop.widths[i];
            // Spaces may hang over the edge. At least one character goes into each line, however
            // narrow it is, or the loop would never end.
            if (width > room && chars[i].code != ' ' && i > first) break;
            // Remembers the last place where the line may end. A soft hyphen counts only if its
            // visible hyphen still fits.
            if (i + 1 < chars.size() && MayBreakAfter(chars[i].code, chars[i + 1].code) &&
                (chars[i].code != SoftHyphen || width + hyphen <= room) && !CountsWhatFollows(chars, i))
                lastBreak = i + 1;
        }
        const bool hard = i == chars.size() || chars[i].code == '\n';
        // With ten pixels a letter and room for 55, "one two" runs over at the w; the last break
        // is 4, so the line takes "one " and the next begins at the t. Without a break the word is
        // parted at i.
        const size_t end = !hard && lastBreak > first ? lastBreak : i;
        shop.spans.push_back({first, end, hard});
        parted |= !hard && lastBreak <= first;
        // Only a last span ends here. A line break at the very end therefore adds an empty line,
        // and an empty text has one span.
        if (end == chars.size()) return parted;
        first = hard ? end + 1 : end;
    }
}

/// A cut text goes without them before its "…".
bool IsDropped(uint32_t code) { return code == ' ' || code == '.' || code == ','; }

/// Centred lines become about equally long, so that no short word is left alone at the end.
void EvenLines(TextOptions o, float hyphen) {
    const size_t count = shop.spans.size();
    // Halves the range between a width that is enough and one taken as too narrow, until they lie
    // within half the font size: 200 and 100 at size 20 take four tries.
    float enough = o.width, narrow = o.width / 2;
    while (enough - narrow > o.size / 2) {
        o.width = (enough + narrow) / 2;
        const bool fits = !BreakLines(o, hyphen) && shop.spans.size() == count;
        (fits ? enough : narrow) = o.width;
    }
    o.width = enough;
    // The last try may have been one that failed and left its spans, so the lines are broken once
    // more with the width that fits.
    BreakLines(o, hyphen);
}

/// Where lines begin at one side, a short word alone in a paragraph's last one gets the word before it for company.
void AccompanyLastWord(Workshop::Span& before, Workshop::Span& last, const TextOptions& o) {
    const std::vector<Character>& chars = shop.scan.characters;
    const auto width = [](size_t first, size_t end) {
        return std::accumulate(shop.widths.begin() + ptrdiff_t(first), shop.widths.begin() + ptrdiff_t(end), 0.0f);
    };
    const auto isSpace = [](const Character& c) { return c.code == ' '; };
    const bool isWord = std::none_of(chars.begin() + ptrdiff_t(last.first), chars.begin() + ptrdiff_t(last.end), isSpace);
    // Concerns one word of at most a third of the width that was wrapped into its paragraph's last
    // line.
    if (before.hard || !last.hard || !isWord || width(last.first, last.end) > o.width / 3) return;
    // "켤 수 있어요": such a syllable leans on the word before it.
    const auto leans = [&](size_t i) {
        return isSpace(chars[i + 1]) && std::u32string_view(U"수줄것때뿐적").find(chars[i].code) != std::u32string_view::npos;
    };
    const auto begins = [&](size_t i) {
        return isSpace(chars[i - 1]) && !leans(i) && MayBreakAfter(' ', chars[i].code) && !CountsWhatFollows(chars, i - 1);
    };
    // Goes back from the end of the line before to where its last word begins, past syllables that
    // lean on their predecessor and number words that need what follows.
    size_t first = last.first - 1;
    while (first > before.first && !begins(first)) --first;
    // Moves the word only if the line before stays more than half as long as the new last one: 100
    // against 150 is enough, 60 isn't. Both spans get the same border, so no character is lost or
    // doubled.
    if (first > before.first && 2 * width(before.first, first) > width(first, last.end)) before.end = last.first = first;
}

/// The "…" or hyphen that is set behind a line's last character. Its face; the glyph lies in `shop.extra`.
int ShapeExtra(uint32_t code, FontStyle font) {
    FontSet& fonts = FontSet::Instance();
    const int face = fonts.FaceFor(font, code);
    // There is room for one extra at a time: its width and glyph have to be used before the next
    // call.
    shop.extra.clear();
    fonts.Shape(face, &code, 1, shop.extra);
    return face;
}
float ExtraWidth(const TextOptions& o) { return shop.extra.empty() ? 0 : shop.extra[0].advance * o.size; }

/// How one line stands.
struct SetLine {
    size_t end;  // of what is seen
    float width = 0, x = 0;
    int extraFace = -1;                // where "…" or a hyphen ends it
    float wordGap = 0, letterGap = 0;  // more than usual
};

/// `isCut`: the text goes on, and nobody sees it.
SetLine SetSpan(const Workshop::Span& span, bool isCut, const TextOptions& o) {
    const std::vector<Character>& chars = shop.scan.characters;
    // Spaces at the end are taken off first, or they would push centred and right-aligned lines to
    // the left.
    SetLine line{span.end};
    while (line.end > span.first && chars[line.end - 1].code == ' ') --line.end;
    for (size_t i = span.first; i < line.end; ++i) line.width += shop.widths[i];

    const bool isEmpty = line.end == span.first;
    if (isCut || (!span.hard && !isEmpty && chars[line.end - 1].code == SoftHyphen)) {
        line.extraFace = ShapeExtra(isCut ? 0x2026 : '-', isEmpty ? o.font : chars[line.end - 1].font);
        line.width += ExtraWidth(o);
        // Characters go until the "…" fits, then spaces, points and commas before it: "Hello, wor"
        // may end as "Hello…".
        while (isCut && line.end > span.first && ((o.width > 0 && line.width > o.width) || IsDropped(chars[line.end - 1].code)))
            line.width -= shop.widths[--line.end];
    } else if (!isEmpty) {
        line.width -= o.letterSpacing;  // none behind the last letter
    }

    // Negative if the line is too wide; a centred one then hangs over equally on both sides.
    // Without a width, lines begin at 0.
    const float free = o.width > 0 ? o.width - line.width : 0;
    line.x = o.alignment == TextAlignment::Center ? free / 2 : o.alignment == TextAlignment::Right ? free : 0;
    // The last line of a paragraph isn't stretched.
    if (o.alignment != TextAlignment::Justified || span.hard || isCut || free <= 0) return line;
    size_t spaces = 0;
    for (size_t i = span.first; i < line.end; ++i) spaces += chars[i].code == ' ';
    // 12 free pixels and three spaces make each space 4 wider. Chinese and Japanese lines without
    // spaces spread their letters instead, and n letters have n - 1 gaps.
    if (spaces > 0) line.wordGap = free / float(spaces);
    else if (line.end > span.first + 1 && IsSign(chars[span.first].code)) line.letterGap = free / float(line.end - span.first - 1);
    if (line.wordGap + line.letterGap > 0) line.width = o.width;
    return line;
}

}  // namespace

void TextLayout::Set(std::string_view text, const TextOptions& options) {
    TextOptions o = options;
    o.letterSpacing += TextSpacing::xOffset;
    glyphs.clear();
    lines.clear();
    links.clear();
    cut = false;
    shop.scan.Run(text, o.font, o.markup, colors);
    const std::vector<Character>& chars = shop.scan.characters;
    characterCount = int(chars.size());
    Shape(o);

    const bool hyphens = o.width > 0 && std::any_of(chars.begin(), chars.end(), [](const Character& c) { return c.code == SoftHyphen; });
    // Shaped ahead because BreakLines has to know how much room a hyphen takes.
    if (hyphens) ShapeExtra('-', o.font);
    const float hyphen = hyphens ? ExtraWidth(o) : 0;
    parted = BreakLines(o, hyphen);
    auto& spans = shop.spans;
    if (o.maxLines > 0 && spans.size() > size_t(o.maxLines)) {
        cut = true;
        spans.resize(size_t(o.maxLines));
    } else if (o.alignment == TextAlignment::Center && spans.size() > 1 && !parted) {
        EvenLines(o, hyphen);
    } else if (o.alignment != TextAlignment::Justified && !parted && !o.places) {  // who types sees no word jump
        for (size_t i = 1; i < spans.size(); ++i) AccompanyLastWord(spans[i - 1], spans[i], o);
    }
    // Counts up to the end of the last line kept, before the "…" takes the place of some of its
    // characters.
    fitting = cut ? int(spans.back().end) : characterCount;

    size = {};
    // One more than there are characters: the last is the place behind the text.
    places.assign(o.places ? chars.size() + 1 : 0, {});
    const FontSet& fonts = FontSet::Instance();
    // One face sets the baseline for all lines, so that a character from another font doesn't
    // shift its line.
    const int own = FontSet::Instance().FaceFor(o.font, 'x');
    const bool dense = spans.size() > 1 && std::any_of(chars.begin(), chars.end(), [](const Character& c) {
        return c.code >= 0x1100 && (IsHangul(c.code) || IsSign(c.code));
    });
    lineHeight = o.size * (dense ? std::max(o.lineHeight, 1.4f) : o.lineHeight) + TextSpacing::yOffset;
    // Centres ascent and descent in the line, on a whole pixel. Height 28, size 20, ascent 0.9 and
    // descent 0.3 give (28 + 12) / 2 = 20.
    const float baseline = std::floor((lineHeight + (fonts.Ascent(own) - fonts.Descent(own)) * o.size) / 2);
    // Only moves forward, as lines and glyphs come in the order of the text.
    size_t run = 0;
    for (size_t s = 0; s < spans.size(); ++s) {
        const Workshop::Span span = spans[s];
        const SetLine line = SetSpan(span, cut && s + 1 == spans.size(), o);
        const float top = float(s) * lineHeight, y = top + baseline;
        if (o.places) {
            float at = line.x;
            // Goes to the span's end and not to the line's, so that spaces at the end have places
            // too.
            for (size_t i = span.first; i < span.end; ++i) {
                places[i] = {at, top};
                at += shop.widths[i];
            }
            // The place before a line break or behind the text. After a soft end the same index is
            // the next line's first character and gets its place there.
            if (span.hard) places[span.end] = {at, top};
        }
        Line out{uint32_t(glyphs.size()), 0, uint32_t(span.first), uint32_t(line.end - span.first), line.width, y};
        float x = line.x;
        for (uint32_t g = shop.starts[span.first]; g < shop.starts[line.end]; ++g) {
            while (run + 1 < shop.runs.size() && shop.runs[run + 1].firstGlyph <= g) ++run;
            const FontSet::Glyph& glyph = shop.glyphs[g];
            const Character& c = chars[glyph.cluster];
            if (c.link >= 0) {
                const std::string_view address = shop.scan.addresses[size_t(c.link)];
                // A link that goes over several lines gets one rectangle in each; its width grows
                // with each glyph.
                if (links.empty() || links.back().address != address || links.back().place.y != top)
                    links.push_back({std::string(address), {x, top, 0, lineHeight}});
                links.back().place.width = x + glyph.advance - links.back().place.x;
            }
            if (!IsBlank(c.code))
                glyphs.push_back({shop.runs[run].face, glyph.id, {x + glyph.x * o.size, y - glyph.y * o.size}, glyph.cluster, c.color});
            // Blanks move x too, though they put out no glyph.
            x += glyph.advance + line.letterGap + (c.code == ' ' ? line.wordGap : 0);
        }
        // The "…" or hyphen takes the colour of the character before it.
        if (line.extraFace >= 0 && !shop.extra.empty())
            glyphs.push_back(
                {line.extraFace, shop.extra[0].id, {x, y}, uint32_t(line.end), line.end > span.first ? chars[line.end - 1].color : -1});
        out.glyphCount = uint32_t(glyphs.size()) - out.firstGlyph;
        lines.push_back(out);
        size.x = std::max(size.x, line.width);
    }
    size.y = lineHeight * float(spans.size());
}

// Needs a Set with `places`; without them it returns 0. Above the text the first line counts,
// below it the last: the one pixel taken off keeps y inside it. Places are left edges, so the
// result is the nearest gap between characters; of equally near ones the later wins.
int TextLayout::CharacterAt(Vec2 place) const {
    const float bottom = lineHeight * float(lines.size()) - 1;
    const float y = std::clamp(place.y, 0.0f, std::max(bottom, 0.0f));
    int best = 0;
    float nearest = 1e9f;
    for (size_t i = 0; i < places.size(); ++i) {
        if (y < places[i].y || y >= places[i].y + lineHeight) continue;
        const float distance = std::abs(places[i].x - place.x);
        if (distance > nearest) continue;
        nearest = distance;
        best = int(i);
    }
    return best;
}

// The view points into this layout and holds until the next Set. Empty where there is no link.
std::string_view TextLayout::LinkAt(Vec2 place) const {
    for (const Link& link : links)
        if (link.place.Contains(place)) return link.address;
    return {};
}

// Doubles each opening bracket, which Scanner reads back as a single one; a closing bracket alone
// means nothing to it.
String EscapeMarkup(std::string_view text) {
    std::string out;
    for (const char c : text) {
        if (c == '[') out += '[';
        out += c;
    }
    return out;
}

String StripMarkup(std::string_view text) {
    // A scanner of its own, so that `shop` stays untouched and this may be called at any time.
    Scanner scan;
    std::vector<Color> colors;
    scan.Run(text, FontStyle::Text, true, colors);
    std::string out;
    for (const Character& c : scan.characters) AppendCharacter(out, c.code);
    return out;
}

}  // namespace engine
