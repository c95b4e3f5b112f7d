/*
 * Fits UTF-8 text into a width, with the caller's function as the only source of measurements.
 * Text is decoded to code points first, so that breaking and cutting never split a sign, and
 * encoded again for measuring and for the result. Fit prefers one line at one of the given sizes,
 * then shortens numbers, then wraps, and as a last resort cuts with an ellipsis.
 */
#include "tools/content/made/Texts.h"

namespace content {
namespace {

constexpr char32_t SoftHyphen = 0xAD, Ellipsis = 0x2026;

// The first byte tells how many follow and which of its bits count: C3 A9 gives 3 << 6 | 0x29 =
// 0xE9. Malformed input is not rejected; a sequence that stops at the end of the text yields what
// was read so far.
std::u32string Decode(std::string_view text) {
    std::u32string out;
    for (size_t i = 0; i < text.size();) {
        const auto first = static_cast<unsigned char>(text[i++]);
        int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC0 ? 1 : 0;
        char32_t c = first & (more == 3 ? 0x07 : more == 2 ? 0x0F : more == 1 ? 0x1F : 0x7F);
        for (; more > 0 && i < text.size(); --more) c = c << 6 | (static_cast<unsigned char>(text[i++]) & 0x3F);
        out += c;
    }
    return out;
}

std::string Encode(std::u32string_view text) {
    std::string out;
    for (const char32_t c : text) {
        if (c < 0x80) {
            out += char(c);
        } else if (c < 0x800) {
            out += {char(0xC0 | c >> 6), char(0x80 | (c & 63))};
        } else if (c < 0x10000) {
            out += {char(0xE0 | c >> 12), char(0x80 | (c >> 6 & 63)), char(0x80 | (c & 63))};
        } else {
            out += {char(0xF0 | c >> 18), char(0x80 | (c >> 12 & 63)), char(0x80 | (c >> 6 & 63)), char(0x80 | (c & 63))};
        }
    }
    return out;
}

/// Han and Kana break anywhere; Hangul at spaces.
bool IsWide(char32_t c) { return (c >= 0x2E80 && c < 0xAC00) || (c >= 0xF900 && c < 0xFF00); }
// No line break is offered between a wide sign and one of these, so they stay with the sign before
// them.
constexpr std::u32string_view Closing = U"。、，．・：；？！」』）】〉》”’ー々…";

std::u32string TrimRight(std::u32string text) {
    while (!text.empty() && text.back() == ' ') text.pop_back();
    return text;
}

/// A soft hyphen shows at the end of a line only.
std::u32string Shown(std::u32string_view text) {
    std::u32string out;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] != SoftHyphen) out += text[i];
        else if (i + 1 == text.size()) out += U'-';
    }
    return TrimRight(std::move(out));
}

// Keeps a reference to the measuring function, so it must not outlive the call that was given it.
class Ruler {
public:
    Ruler(int size, Face face, const MeasureText& measure) : size(size), face(face), measure(measure) {}
    double operator()(std::u32string_view text) const { return measure(Encode(text), size, face); }

private:
    int size;
    Face face;
    const MeasureText& measure;
};

/// The pieces between which a line may end.
std::vector<std::u32string> PiecesOf(std::u32string_view text) {
    std::vector<std::u32string> pieces;
    std::u32string piece;
    const auto end = [&] {
        pieces.push_back(std::move(piece));
        piece.clear();
    };
    for (size_t i = 0; i < text.size(); ++i) {
        const char32_t c = text[i], next = i + 1 < text.size() ? text[i + 1] : 0;
        piece += c;
        // One wide neighbour is enough for a break, so Latin next to Han may part as well. Spaces
        // and hyphens stay at the end of their piece, and the pieces joined give the text back.
        const bool betweenWide = next && (IsWide(c) || IsWide(next)) && Closing.find(next) == Closing.npos;
        if (c == SoftHyphen || c == ' ' || c == '-' || betweenWide) end();
    }
    if (!piece.empty()) end();
    return pieces;
}

std::vector<std::u32string> WrapSigns(const std::u32string& text, double width, const Ruler& ruler) {
    std::vector<std::u32string> lines;
    // The bound includes the size itself, so empty text gives one empty line and a newline at the
    // end adds another.
    for (size_t start = 0; start <= text.size();) {
        const size_t end = std::min(text.find(U'\n', start), text.size());
        std::u32string line;
        for (std::u32string piece : PiecesOf(std::u32string_view(text).substr(start, end - start))) {
            // Measured as it would show, so a space at the end does not push a word to the next
            // line, while a soft hyphen there counts as a real one.
            if (!line.empty() && ruler(Shown(line + piece)) > width) {
                lines.push_back(Shown(line));
                line.clear();
            }
            while (line.empty() && piece.size() > 1 && ruler(Shown(piece)) > width) {  // one word wider than the line
                // The whole piece is known to be too wide, so the search starts one sign shorter.
                // At least one sign is taken even if it does not fit, or the loop would never end.
                // A space or soft hyphen can only be the last sign, which stays behind.
                size_t count = piece.size() - 1;
                while (count > 1 && ruler(piece.substr(0, count)) > width) --count;
                lines.push_back(piece.substr(0, count));
                piece.erase(0, count);
            }
            line += piece;
        }
        lines.push_back(Shown(line));
        start = end + 1;
    }
    return lines;
}

// Adds the ellipsis even to text that would fit, and keeps one sign of any text that has one,
// however narrow the width.
std::u32string Cut(std::u32string text, double width, const Ruler& ruler) {
    while (text.size() > 1 && ruler(TrimRight(text) + Ellipsis) > width) text.pop_back();
    return TrimRight(std::move(text)) + Ellipsis;
}

/// 1,284,500 to 1.2M, 24,310 to 24k; anything else stays.
std::string Shorten(std::string_view text) {
    std::string digits;
    for (const char c : text) {
        if (c == ' ' || c == ',' || c == '.') continue;
        if (c < '0' || c > '9') return std::string(text);
        digits += c;
    }
    const size_t n = digits.size();
    // Digits are cut off and not rounded: 1,999,999 gives 1.9M.
    if (n > 6) return digits.substr(0, n - 6) + "." + digits[n - 6] + "M";
    return n > 4 ? digits.substr(0, n - 3) + "k" : std::string(text);
}

}  // namespace

bool IsNumber(std::string_view text) {
    bool hasDigit = false;
    for (const char32_t c : Decode(text)) {
        if (c >= '0' && c <= '9') hasDigit = true;
        else if (std::u32string_view(U" .,:/%+-x×kM→()").find(c) == std::u32string_view::npos) return false;
    }
    return hasDigit;
}

size_t CountSigns(std::string_view text) { return Decode(text).size(); }

std::vector<std::string> Wrap(std::string_view text, double width, int size, Face face, const MeasureText& measure) {
    std::vector<std::string> lines;
    for (const std::u32string& line : WrapSigns(Decode(text), width, Ruler(size, face, measure))) lines.push_back(Encode(line));
    return lines;
}

// Sizes are tried in the order given, and the first that takes the text on one line wins. If none
// does, the last one is used for all that follows, so the list should end with the smallest.
FittedText Fit(std::string_view text, double width, std::initializer_list<int> sizes, Face face, int mostLines, const MeasureText& measure) {
    const std::u32string signs = Decode(text);
    std::u32string plain = signs;
    std::erase(plain, SoftHyphen);
    int size = 0;
    for (const int next : sizes) {
        size = next;
        if (Ruler(size, face, measure)(plain) <= width) return {size, {Encode(plain)}};
    }
    // A number is never wrapped or cut, since part of it would read as another value. The short
    // form is not measured again.
    if (IsNumber(text)) return {size, {Shorten(text)}};

    const Ruler ruler(size, face, measure);
    const std::vector<std::u32string> lines = WrapSigns(signs, width, ruler);
    const auto isWhole = [&](const std::u32string& line) {  // ends where a word does
        if (line.empty() || line.back() == '-' || IsWide(line.back()) || signs.ends_with(line)) return true;
        return signs.find(line + U' ') != signs.npos;
    };
    bool fits = int(lines.size()) <= mostLines;
    // With one or two lines a word broken in the middle counts as a failure: abcdefgh split into
    // abcde and fgh is cut with an ellipsis instead. From three lines on such breaks are accepted.
    for (const std::u32string& line : lines) fits = fits && ruler(line) <= width && (mostLines > 2 || isWhole(line));
    FittedText fitted{size, {}};
    if (fits) {
        for (const std::u32string& line : lines) fitted.lines.push_back(Encode(line));
        return fitted;
    }
    size_t used = 0;
    for (int i = 0; i + 1 < mostLines && size_t(i) < lines.size(); ++i) {
        used += lines[size_t(i)].size() + (i ? 1 : 0);
        fitted.lines.push_back(Encode(lines[size_t(i)]));
    }
    std::u32string rest = used < plain.size() ? plain.substr(used) : std::u32string();
    // Drops the space at which the line above ended. If nothing but spaces is left, the search
    // finds nothing and the bound clears the whole rest.
    if (mostLines > 1) rest.erase(0, std::min(rest.find_first_not_of(U' '), rest.size()));
    fitted.lines.push_back(Encode(Cut(std::move(rest), width, ruler)));
    return fitted;
}

}  // namespace content
