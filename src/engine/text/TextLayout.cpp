#include "engine/text/TextLayout.h"

#include <algorithm>

#include "engine/record/Record.h"

namespace engine {

RECORD_ENUM(TextAlignment, Automatic, Left, Center, Right, Justified)

uint32_t NextCharacter(std::string_view text, size_t& at) {
    const auto byte = [&](size_t i) { return i < text.size() ? uint32_t(static_cast<unsigned char>(text[i])) : 0u; };
    const uint32_t first = byte(at++);
    if (first < 0x80) return first;
    const int more = first >= 0xF0 && first < 0xF8 ? 3 : first >= 0xE0 ? 2 : first >= 0xC2 ? 1 : 0;
    if (!more || first >= 0xF8) return 0xFFFD;
    uint32_t c = first & (0x3Fu >> more);
    for (int i = 0; i < more; ++i) {
        if ((byte(at) & 0xC0) != 0x80) return 0xFFFD;
        c = c << 6 | (byte(at++) & 0x3F);
    }
    return c;
}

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
    int32_t color;
    int32_t link;
};

/// Reads the text with its tags. An unclosed tag holds to the end; what is no tag stays as it is.
struct Scanner {
    std::vector<Character> characters;
    std::vector<Color> colors;
    std::vector<std::string> addresses;

    void Run(std::string_view text, FontStyle font, bool markup) {
        std::vector<int32_t> open;
        int32_t link = -1;
        bool bold = false;
        for (size_t at = 0; at < text.size();) {
            if (markup && text[at] == '[') {
                if (at + 1 < text.size() && text[at + 1] == '[') {
                    at += 2;
                    characters.push_back(
                        {'[', bold && font == FontStyle::Text ? FontStyle::Bold : font, open.empty() ? -1 : open.back(), link});
                    continue;
                }
                const size_t end = text.find(']', at);
                if (end != std::string_view::npos && Tag(text.substr(at + 1, end - at - 1), open, link, bold)) {
                    at = end + 1;
                    continue;
                }
            }
            const uint32_t code = NextCharacter(text, at);
            if (code == '\r') continue;
            characters.push_back({code, bold && font == FontStyle::Text ? FontStyle::Bold : font, open.empty() ? -1 : open.back(), link});
        }
    }

    bool Tag(std::string_view tag, std::vector<int32_t>& open, int32_t& link, bool& bold) {
        if (tag == "-") {
            if (!open.empty()) open.pop_back();
            return true;
        }
        if (tag == "b" || tag == "/b") {
            bold = tag == "b";
            return true;
        }
        if (tag == "c" || tag == "/c" || tag == "i" || tag == "/i") return true;  // colours are exact anyway; nothing is slanted
        if (tag == "/url") {
            link = -1;
            return true;
        }
        if (tag.starts_with("url=")) {
            link = int32_t(addresses.size());
            addresses.emplace_back(tag.substr(4));
            return true;
        }
        if (tag.size() != 6 && tag.size() != 8) return false;
        uint32_t value = 0;
        for (const char c : tag) {
            const int digit = c >= '0' && c <= '9' ? c - '0' : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10 : -1;
            if (digit < 0) return false;
            value = value << 4 | uint32_t(digit);
        }
        open.push_back(int32_t(colors.size()));
        colors.push_back(tag.size() == 6 ? Color::Rgb(value) : Color::Rgba(value));
        return true;
    }
};

bool IsCjk(uint32_t c) {  // signs between which a line may end; Korean ends at spaces
    return (c >= 0x3040 && c <= 0x30FF) || (c >= 0x3400 && c <= 0x9FFF) || (c >= 0xF900 && c <= 0xFAFF) || (c >= 0x20000 && c <= 0x3FFFF) ||
           (c >= 0x3000 && c <= 0x303F) || (c >= 0xFF00 && c <= 0xFFEF);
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

bool MayBreakAfter(uint32_t c, uint32_t next) {
    if (c == ' ' || c == 0x3000 || c == 0x200B || c == 0xAD) return next != ' ';
    if (c == '-' || c == 0x2013 || c == 0x2014) return next != ' ' && !(next >= '0' && next <= '9');
    return (IsCjk(c) || IsCjk(next)) && !MayNotStart(next) && !MayNotEnd(c) && next != ' ';
}

}  // namespace

void TextLayout::Set(std::string_view text, const TextOptions& o) {
    FontSet& fonts = FontSet::Instance();
    glyphs.clear();
    lines.clear();
    links.clear();
    cut = false;

    Scanner scan;
    scan.Run(text, o.font, o.markup);
    const std::vector<Character>& chars = scan.characters;
    characterCount = int(chars.size());
    colors = std::move(scan.colors);

    // Glyphs of the whole text, run by run; `starts` finds those of a character.
    struct Placed {
        int face;
        FontSet::Glyph glyph;
    };
    std::vector<Placed> all;
    std::vector<FontSet::Glyph> shaped;
    std::vector<uint32_t> codes;
    std::vector<uint32_t> starts(chars.size() + 1);
    std::vector<float> widths(chars.size());
    for (size_t i = 0; i < chars.size();) {
        if (chars[i].code == '\n') {
            starts[i++] = uint32_t(all.size());
            continue;
        }
        const int face = fonts.FaceFor(chars[i].font, chars[i].code);
        codes.clear();
        size_t end = i;
        for (; end < chars.size() && chars[end].code != '\n' && chars[end].font == chars[i].font; ++end) {
            if (end > i && chars[end].code != ' ' && fonts.FaceFor(chars[end].font, chars[end].code) != face) break;
            codes.push_back(chars[end].code == 0xAD ? 0x200B : chars[end].code);
        }
        shaped.clear();
        fonts.Shape(face, codes.data(), codes.size(), shaped);
        size_t character = i;
        for (const FontSet::Glyph& glyph : shaped) {
            for (; character <= i + glyph.cluster; ++character) starts[character] = uint32_t(all.size());
            widths[i + glyph.cluster] += glyph.advance * o.size + o.letterSpacing;
            all.push_back({face, glyph});
            all.back().glyph.cluster += uint32_t(i);
        }
        for (; character < end; ++character) starts[character] = uint32_t(all.size());
        i = end;
    }
    starts[chars.size()] = uint32_t(all.size());

    // Lines.
    struct Span {
        size_t first, end;
        bool hard;
    };
    std::vector<Span> spans;
    for (size_t first = 0; first <= chars.size();) {
        float width = 0;
        size_t i = first, lastBreak = 0;
        for (; i < chars.size() && chars[i].code != '\n'; ++i) {
            width += widths[i];
            if (o.width > 0 && width > o.width + 0.01f && chars[i].code != ' ' && i > first) break;
            if (i + 1 < chars.size() && MayBreakAfter(chars[i].code, chars[i + 1].code)) lastBreak = i + 1;
        }
        const bool full = i < chars.size() && chars[i].code != '\n';
        const size_t end = full ? (lastBreak > first ? lastBreak : i) : i;
        spans.push_back({first, end, !full});
        first = full ? end : end + 1;
        if (!full && end == chars.size()) break;
    }
    if (o.maxLines > 0 && spans.size() > size_t(o.maxLines)) {
        cut = true;
        spans.resize(size_t(o.maxLines));
    }

    // Places.
    size = {};
    const int own = fonts.FaceFor(o.font, 'x');
    const float line = o.size * o.lineHeight;
    const float baseline = (line + (fonts.Ascent(own) - fonts.Descent(own)) * o.size) / 2;
    for (size_t s = 0; s < spans.size(); ++s) {
        Span span = spans[s];
        size_t visible = span.end;
        while (visible > span.first && chars[visible - 1].code == ' ') --visible;
        float width = 0;
        for (size_t i = span.first; i < visible; ++i) width += widths[i];
        std::vector<FontSet::Glyph> dots;
        int dotsFace = own;
        if (cut && s + 1 == spans.size()) {  // room for the "…" in place of what doesn't fit
            const uint32_t ellipsis = 0x2026;
            dotsFace = fonts.FaceFor(o.font, ellipsis);
            fonts.Shape(dotsFace, &ellipsis, 1, dots);
            const float dotsWidth = dots.empty() ? 0 : dots[0].advance * o.size;
            while (visible > span.first && (width + dotsWidth > o.width || chars[visible - 1].code == ' ')) width -= widths[--visible];
            width += dotsWidth;
        }
        const float free = o.width > 0 ? o.width - width : 0;
        float x = o.alignment == TextAlignment::Center ? free / 2 : o.alignment == TextAlignment::Right ? free : 0;
        float gap = 0;
        if (o.alignment == TextAlignment::Justified && !span.hard) {
            const auto spaces = std::count_if(chars.begin() + ptrdiff_t(span.first), chars.begin() + ptrdiff_t(visible),
                                              [](const Character& c) { return c.code == ' '; });
            if (spaces) gap = free / float(spaces);
        }
        const float y = float(s) * line + baseline;
        Line out{uint32_t(glyphs.size()), 0, uint32_t(span.first), uint32_t(visible - span.first), width, y};
        for (uint32_t g = starts[span.first]; g < starts[visible]; ++g) {
            const Placed& placed = all[g];
            const Character& c = chars[placed.glyph.cluster];
            const float advance = placed.glyph.advance * o.size + o.letterSpacing;
            if (c.link >= 0) {
                const Rect place{x, float(s) * line, advance, line};
                if (!links.empty() && links.back().address == scan.addresses[size_t(c.link)] && links.back().place.y == place.y)
                    links.back().place.width = x + advance - links.back().place.x;
                else links.push_back({scan.addresses[size_t(c.link)], place});
            }
            if (c.code != ' ')
                glyphs.push_back({placed.face,
                                  placed.glyph.id,
                                  {x + placed.glyph.x * o.size, y - placed.glyph.y * o.size},
                                  placed.glyph.cluster,
                                  c.color});
            x += advance + (c.code == ' ' ? gap : 0);
        }
        for (const FontSet::Glyph& dot : dots) glyphs.push_back({dotsFace, dot.id, {x, y}, uint32_t(visible), -1});
        out.glyphCount = uint32_t(glyphs.size()) - out.firstGlyph;
        lines.push_back(out);
        size.x = std::max(size.x, width);
    }
    size.y = line * float(spans.size());
}

std::string_view TextLayout::LinkAt(Vec2 place) const {
    for (const Link& link : links)
        if (link.place.Contains(place)) return link.address;
    return {};
}

String EscapeMarkup(std::string_view text) {
    std::string out;
    for (const char c : text) {
        if (c == '[') out += '[';
        out += c;
    }
    return out;
}

String StripMarkup(std::string_view text) {
    Scanner scan;
    scan.Run(text, FontStyle::Text, true);
    std::string out;
    for (const Character& c : scan.characters) AppendCharacter(out, c.code);
    return out;
}

}  // namespace engine
