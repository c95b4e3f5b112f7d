/*
 * Fills the placeholders of a text with values, and writes single values by a pattern. FormatTo
 * copies the plain parts, reads what stands between braces and hands the pattern behind the colon
 * to the value's AppendTo. That one answers the word patterns first, then goes by the kind of
 * value. Finite numbers become a Decimal, a row of digits that is rounded as text and then drawn
 * by AppendFixed, AppendShortest or AppendPattern. They append to the string they are given and
 * keep nothing between calls.
 */
#include "engine/text/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/record/Type.h"

namespace engine {
namespace {

constexpr int MostWidth = 200;  // wider ones come from damaged texts

/// A number in decimal digits, rounded as on paper: 0.d1d2d3... times ten to the power of `point`.
struct Decimal {
    // Room for the 20 digits of the largest uint64_t and for the 17 that a double is written with.
    char digits[24];
    // 1200 is "12" with count 2 and point 4, 0.05 is "5" with point -1. Trim leaves no zeros at
    // the end, and zero itself has count 0 and point 0.
    int count = 0, point = 0;
    bool negative = false;

    static Decimal Of(uint64_t value, bool negative) {
        Decimal d;
        d.negative = negative;
        d.count = d.point = int(std::to_chars(d.digits, d.digits + sizeof d.digits, value).ptr - d.digits);
        d.Trim();
        return d;
    }
    // Takes 17 digits and keeps the significant ones, which removes the noise of the binary form:
    // 2.675 arrives as 2.6749999999999998, and 15 digits make 2675 of it again. The value must be
    // finite, as the exponent is looked for behind an 'e'.
    static Decimal Of(double value, int significant) {
        Decimal d;
        d.negative = value < 0;
        char text[32];
        const char* end = std::to_chars(text, text + sizeof text, std::fabs(value), std::chars_format::scientific, 16).ptr;
        const char* e = std::find(text, const_cast<char*>(end), 'e');
        for (const char* c = text; c != e; ++c)
            if (*c != '.') d.digits[d.count++] = *c;
        const bool small = e[1] == '-';
        // The sign is skipped because from_chars takes no plus. One digit stands before the point
        // here, so `point` is the exponent plus one: 1.25e-01 gives 0.
        std::from_chars(e + 2, end, d.point);
        d.point = (small ? -d.point : d.point) + 1;
        d.Keep(significant);
        return d;
    }

    bool IsZero() const { return count == 0; }
    // Places outside the stored digits read as zero on both sides; drawing 1200 and 0.05 relies on
    // it.
    char At(int i) const { return i >= 0 && i < count ? digits[i] : '0'; }
    void Round(int decimals) { Keep(point + decimals); }

    // Rounds half away from zero. Nines roll over: 1299 kept to 3 digits turns the 2 into a 3 and
    // leaves "13", with the same point. With `kept` at 0, 0.7 becomes 1 and 0.3 becomes zero;
    // below 0 the first digit lies too far right to matter.
    void Keep(int kept) {
        if (kept < count) {
            const bool up = kept >= 0 && digits[kept] >= '5';
            count = std::max(kept, 0);
            if (up) {
                int i = count - 1;
                while (i >= 0 && digits[i] == '9') --i;
                if (i >= 0) {
                    ++digits[i];
                    count = i + 1;
                } else {  // 9.99 becomes 10
                    digits[0] = '1';
                    count = 1;
                    ++point;
                }
            }
        }
        Trim();
    }
    void Trim() {
        while (count > 0 && digits[count - 1] == '0') --count;
        // What was rounded away loses its sign too, so -0.3 without decimals reads "0" and not
        // "-0".
        if (count == 0) {
            point = 0;
            negative = false;
        }
    }
};

void AppendFixed(std::string& out, const Decimal& d, int decimals, bool grouped) {
    if (d.negative) out += '-';
    if (d.point <= 0) out += '0';
    for (int i = 0; i < d.point; ++i) {
        out += d.At(i);
        // A comma follows when the digits left before the point are a multiple of three: in
        // 1234567, six after the 1 and three after the 4.
        if (grouped && i + 1 < d.point && (d.point - i - 1) % 3 == 0) out += ',';
    }
    if (decimals > 0) out += '.';
    for (int i = 0; i < decimals; ++i) out += d.At(d.point + i);
}

void AppendShortest(std::string& out, const Decimal& d, int significant) {
    // Plain digits from 0.0001 on, up to as many places as are significant. Beyond that there is
    // an exponent: 1E-05, or 1.234568E+07 with seven digits.
    if (d.point > -4 && d.point <= significant) return AppendFixed(out, d, std::max(d.count - d.point, 0), false);
    if (d.negative) out += '-';
    out += d.At(0);
    if (d.count > 1) out.append(".").append(d.digits + 1, size_t(d.count) - 1);
    const int power = d.point - 1;
    out += power < 0 ? "E-" : "E+";
    const std::string text = std::to_string(std::abs(power));
    if (text.size() < 2) out += '0';
    out += text;
}

/// One of the patterns between semicolons, e.g. "#,##0.0#".
struct Pattern {
    std::string_view text;
    int whole = 0, decimals = 0;  // places for digits
    int firstZero = -1;           // counted from the left: from here on there always is a digit
    int fewestDecimals = 0;
    bool grouped = false;

    explicit Pattern(std::string_view t) : text(t) {
        bool fraction = false;
        for (const char c : text) {
            if (c == '.') fraction = true;
            if (c == ',' && whole > 0 && !fraction) grouped = true;
            if (c != '0' && c != '#') continue;
            if (fraction) {
                ++decimals;
                // In "0.0#" the last zero is the first decimal, so one is written even if it is 0,
                // and the second when the number has it.
                if (c == '0') fewestDecimals = decimals;
            } else {
                if (c == '0' && firstZero < 0) firstZero = whole;
                ++whole;
            }
        }
    }

    // Draws a number that is already rounded to `decimals`; its sign is the caller's task. 5 in
    // "#,##0" has length 1 and most 4, so the first three places write nothing and the last one
    // writes the 5.
    void Append(std::string& out, const Decimal& d) const {
        const int length = std::max(d.point, 0);
        const int most = std::max(length, whole);
        int place = 0, fraction = 0;
        bool afterPoint = false;
        const auto digit = [&](int fromLeft) {  // of `most`
            out += d.At(fromLeft - (most - d.point));
            const int left = most - fromLeft - 1;
            if (grouped && left > 0 && left % 3 == 0) out += ',';
        };
        for (const char c : text) {
            if (c == '.' && !afterPoint) {
                afterPoint = true;
                if (fewestDecimals > 0 || d.count > d.point) out += '.';
            } else if (c == '0' || c == '#') {
                if (afterPoint) {
                    if (fraction < fewestDecimals || d.point + fraction < d.count) out += d.At(d.point + fraction);
                    ++fraction;
                    continue;
                }
                // The first place takes along the digits that the pattern has no room for: 1234 in
                // "#0" writes 1 and 2 here, then 3 and 4 at the two places.
                if (place == 0)
                    for (int i = 0; i < most - whole; ++i) digit(i);  // more digits than places
                if (most - whole + place >= most - length || (firstZero >= 0 && place >= firstZero)) digit(most - whole + place);
                ++place;
            } else if (c != ',' || whole == 0) {
                out += c;
            }
        }
    }
};

void AppendPattern(std::string& out, const Decimal& number, std::string_view text) {
    std::string_view sections[3];
    int count = 0;
    for (size_t at = 0; count < 3;) {
        const size_t end = text.find(';', at);
        sections[count++] = text.substr(at, end - at);
        if (end == std::string_view::npos) break;
        at = end + 1;
    }
    // A section for negative numbers brings its own sign: -5 in "0;(0)" reads "(5)". Without one,
    // a minus goes before the whole pattern.
    const bool ownNegative = count > 1 && !sections[1].empty();
    Pattern pattern(sections[number.negative && ownNegative ? 1 : 0]);
    Decimal rounded = number;
    rounded.Round(pattern.decimals);
    // Asked after rounding: -0.4 in "0;(0)" has become zero, so it leaves the second section for
    // the first, or for a third that isn't empty.
    if (rounded.IsZero()) pattern = Pattern(sections[count > 2 && !sections[2].empty() ? 2 : 0]);
    else if (rounded.negative && !ownNegative) out += '-';
    pattern.Append(out, rounded);
}

/// A month in words: "5.2." is read as May by some. `letters`: 3, or all.
void AppendMonth(std::string& out, int month, size_t letters) {
    static constexpr std::string_view Names[] = {"January", "February", "March",     "April",   "May",      "June",
                                                 "July",    "August",   "September", "October", "November", "December"};
    // `month` has to lie between 1 and 12; AppendTo checks this for plain numbers.
    out += letters > 3 ? Names[month - 1] : Names[month - 1].substr(0, 3);
}

void AppendDate(std::string& out, DateTime date, std::string_view pattern) {
    if (pattern.empty()) pattern = "yyyy-MM-dd HH:mm:ss";
    const auto number = [&](int value, size_t width) {
        const std::string text = std::to_string(value);
        if (text.size() < width) out.append(width - text.size(), '0');
        out += text;
    };
    for (size_t i = 0; i < pattern.size();) {
        const char c = pattern[i];
        // Equal signs are taken as one field. Bytes that are no field letter are copied, so words
        // in UTF-8 pass through, but a d or an s within a word is read as a field.
        const size_t length = std::min(pattern.find_first_not_of(c, i), pattern.size()) - i;
        const size_t width = std::min<size_t>(length, 2);
        switch (c) {
            case 'y':
                length > 2 ? number(date.Year(), std::min<size_t>(length, 4)) : number(date.Year() % 100, width);
                break;
            case 'M':
                length > 2 ? AppendMonth(out, date.Month(), length) : number(date.Month(), width);
                break;
            case 'd':
                number(date.DayOfMonth(), width);
                break;
            case 'H':
                number(date.Hour(), width);
                break;
            case 'h':
                // Hours 0 and 12 both give 12, and 13 gives 24 % 12 + 1 = 1.
                number((date.Hour() + 11) % 12 + 1, width);
                break;
            case 'm':
                number(date.Minute(), width);
                break;
            case 's':
                number(date.Second(), width);
                break;
            case 't':
                out += date.Hour() < 12 ? "AM" : "PM";
                break;
            default:
                out.append(length, c);
        }
        i += length;
    }
}

/// "N2" is a letter with a number of digits; anything longer is drawn by its signs.
bool IsStandard(std::string_view pattern, char& letter, int& digits) {
    letter = pattern.empty() ? '\0' : char(pattern[0] & ~32);
    digits = -1;
    if (letter < 'A' || letter > 'Z' || pattern.size() > 3) return false;
    if (pattern.size() == 1) return true;
    const char* end = pattern.data() + pattern.size();
    // Digits must fill the rest: "N-1" and "dd" are no standard patterns and go to AppendPattern.
    return std::from_chars(pattern.data() + 1, end, digits).ptr == end && digits >= 0;
}

}  // namespace

// The word patterns work on what the value reads as, so they call Text with another pattern or
// none, which can't lead back into the same branch. Dates pass by "s" and "MMM", which are fields
// of theirs.
void FormatValue::AppendTo(std::string& out, std::string_view pattern) const {
    if (kind != Kind::Date &&
        (pattern == "s" || pattern == "es")) {  // "{0} level{0:s}": one has no ending, neither as a number nor written
        if (Text() != "1") out += pattern;
        return;
    }
    if (pattern == "times") {  // "Win {0:times}"
        const std::string number = Text("N0");
        out += number == "1" ? "once" : number == "2" ? "twice" : number + " times";
        return;
    }
    if (kind != Kind::Date && (pattern == "MMM" || pattern == "MMMM")) {  // "{1} {0:MMM}", of a month's number
        const std::string number = Text();
        int month = 0;
        // An unreadable number leaves `month` at 0 and is then written as it reads, just as 13 is.
        std::from_chars(number.data(), number.data() + number.size(), month);
        if (month >= 1 && month <= 12) AppendMonth(out, month, pattern.size());
        else out += number;
        return;
    }
    if (pattern == "번째") {  // "{0:번째}": up to ten, Korean counts nights and wins in words
        static constexpr const char* Words[] = {"첫", "두", "세", "네", "다섯", "여섯", "일곱", "여덟", "아홉", "열"};
        std::string number = Text();
        // 3 becomes "세 번째", 11 stays "11번째". A replaced number has no digits left, so it can't
        // match again.
        for (int i = 0; i < 10; ++i)
            if (number == std::to_string(i + 1)) number = std::string(Words[i]) + ' ';
        out += number + std::string(pattern);
        return;
    }
    switch (kind) {
        case Kind::None:
            return;
        case Kind::Text:
            out += text;
            return;
        case Kind::Truth:
            out += whole ? "True" : "False";
            return;
        case Kind::Date:
            AppendDate(out, DateTime::FromWallMs(whole), pattern);
            return;
        default:
            break;
    }
    const bool isReal = kind == Kind::Float || kind == Kind::Double;
    // Has to come before Decimal::Of, which would find neither digits nor an exponent here.
    if (isReal && !std::isfinite(real)) {
        out += std::isnan(real) ? "NaN" : real < 0 ? "-Infinity" : "Infinity";
        return;
    }
    // A member without a name falls through and is written as its number.
    if (names && pattern.empty()) {
        if (const char* name = names->NameOf(int32_t(whole))) {
            out += name;
            return;
        }
    }
    const int significant = kind == Kind::Float ? 7 : 15;
    const bool below = kind == Kind::Signed && whole < 0;
    // Subtracting from an unsigned zero also gives the size of the smallest int64_t, which has no
    // positive counterpart. Large unsigned values lie in `whole` as negative ones and the cast
    // restores them, so `below` must ask for the kind.
    Decimal number = isReal ? Decimal::Of(real, significant) : Decimal::Of(below ? 0 - uint64_t(whole) : uint64_t(whole), below);
    if (pattern.empty()) return isReal ? AppendShortest(out, number, significant) : AppendFixed(out, number, 0, false);

    char letter;
    int digits;
    if (!IsStandard(pattern, letter, digits)) return AppendPattern(out, number, pattern);
    switch (letter) {
        case 'N':
        case 'F':
        case 'P':
            // Moving the point instead of multiplying keeps the digits exact: 0.07 goes from point
            // -1 to 1 and reads 7.
            if (letter == 'P' && !number.IsZero()) number.point += 2;
            if (digits < 0) digits = 2;
            number.Round(digits);
            AppendFixed(out, number, digits, letter != 'F');
            if (letter == 'P') out += '%';
            return;
        case 'D': {
            number.Round(0);
            // The minus goes ahead of the padding, so -7 with D3 reads "-007"; it is cleared so
            // that AppendFixed doesn't write it again.
            if (number.negative) out += '-';
            number.negative = false;
            const int length = std::max(number.point, 1);
            if (digits > length) out.append(size_t(digits - length), '0');
            return AppendFixed(out, number, 0, false);
        }
        case 'X': {
            // The clamp keeps llround within int64_t, which ends a little above 9.2e18.
            uint64_t value = isReal ? uint64_t(std::llround(std::clamp(real, -9e18, 9e18))) : uint64_t(whole);
            // Cuts off the extended sign: -1 in an int32_t reads FFFFFFFF. A shift by 64 would be
            // undefined, hence the test.
            if (bits < 64) value &= (uint64_t(1) << bits) - 1;
            char text[16];
            const size_t length = size_t(std::to_chars(text, text + sizeof text, value, 16).ptr - text);
            if (digits > int(length)) out.append(size_t(digits) - length, '0');
            for (size_t i = 0; i < length; ++i) out += text[i] >= 'a' && pattern[0] == 'X' ? char(text[i] - 32) : text[i];
            return;
        }
        default:
            return isReal ? AppendShortest(out, number, significant) : AppendFixed(out, number, 0, false);
    }
}

String FormatValue::Text(std::string_view pattern) const {
    std::string out;
    AppendTo(out, pattern);
    return out;
}

bool FormatTo(std::string& out, std::string_view format, std::span<const FormatValue> values) {
    bool sound = true;
    for (size_t at = 0; at < format.size();) {
        const size_t brace = std::min(format.find_first_of("{}", at), format.size());
        out.append(format, at, brace - at);
        at = brace;
        if (at == format.size()) break;
        // Tested before placeholders, so "{{0}}" gives "{0}".
        if (at + 1 < format.size() && format[at + 1] == format[at]) {
            out += format[at];
            at += 2;
            continue;
        }
        // {index[,width][:pattern]}
        const size_t close = format[at] == '{' ? format.find('}', at) : std::string_view::npos;
        if (close == std::string_view::npos) {
            out += format[at++];
            sound = false;
            continue;
        }
        const char* c = format.data() + at + 1;
        const char* end = format.data() + close;
        const auto skipSpaces = [&] {
            while (c != end && *c == ' ') ++c;
        };
        uint32_t index = 0;
        int width = 0;
        auto read = std::from_chars(c, end, index);
        bool good = read.ec == std::errc();
        c = read.ptr;
        // Spaces may stand behind the index and around the width, but not before the index: "{0 ,
        // 5}" is read, "{ 0}" is not.
        skipSpaces();
        if (good && c != end && *c == ',') {
            ++c;
            skipSpaces();
            read = std::from_chars(c, end, width);
            good = read.ec == std::errc();
            c = read.ptr;
            skipSpaces();
        }
        // Widened to int64_t because the smallest int has no absolute value of its own type.
        if (!good || index >= values.size() || (c != end && *c != ':') || std::abs(int64_t(width)) > MostWidth) {
            // Only the brace: what follows may hold placeholders that are sound.
            out += format[at++];
            sound = false;
            continue;
        }
        const size_t start = out.size();
        values[index].AppendTo(out, c == end ? std::string_view() : std::string_view(c + 1, size_t(end - c - 1)));
        if (width != 0) {
            // Measures what this placeholder added. A positive width fills on the left: 42 in
            // "{0,5}" gets three spaces before it.
            const int length = int(String(std::string_view(out).substr(start)).Length16());
            if (width > length) out.insert(start, size_t(width - length), ' ');
            if (-width > length) out.append(size_t(-width - length), ' ');
        }
        at = close + 1;
    }
    return sound;
}

}  // namespace engine
