/*
 * Tells whether a text reads as a number, and shortens the amounts in it through `write`. In goes
 * from left to right, copies tags and joining signs, and gives back the whole text unchanged as
 * soon as it meets anything else.
 */
#include "engine/text/ShortNumber.h"

#include <algorithm>

#include "engine/text/TextLayout.h"

namespace engine {
namespace {

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

}  // namespace

bool ShortNumber::Is(std::string_view text) {
    constexpr int UnitOrSign = 2;  // letters that a number may have beside it
    if (text.find(' ') != text.npos || std::none_of(text.begin(), text.end(), IsDigit)) return false;
    const std::string shown = StripMarkup(text);
    int digits = 0, letters = 0;
    for (size_t at = 0; at < shown.size();) {
        const uint32_t c = NextCharacter(shown, at);
        digits += c >= '0' && c <= '9';
        // Below 'a' the unsigned subtraction wraps to a huge value, so one comparison covers both
        // ends.
        letters += c >= 0x80 || (c | 32) - 'a' < 26;
    }
    return digits > 0 && letters <= digits + UnitOrSign;
}

String ShortNumber::In(std::string_view text) {
    constexpr size_t Longest = 18;  // digits that an int64_t surely holds
    if (!write) return text;
    std::string shortened;
    for (size_t at = 0; at < text.size();) {
        // Tags are copied whole, or the digits of a colour would be shortened.
        if (const size_t end = text[at] == '[' ? text.find(']', at) : text.npos; end != text.npos) {
            shortened.append(text.substr(at, end + 1 - at));
            at = end + 1;
        } else if (IsDigit(text[at])) {
            const size_t begin = at;
            std::string digits;
            for (; at < text.size() && (IsDigit(text[at]) || text[at] == ','); ++at)
                if (text[at] != ',') digits += text[at];
            if (digits.size() > Longest) return text;
            const String written = write(std::stoll(digits));
            // An empty answer keeps the digits with their commas.
            shortened.append(written.empty() ? text.substr(begin, at - begin) : written.View());
        } else {
            const size_t begin = at;
            const uint32_t c = NextCharacter(text, at);
            constexpr std::u32string_view BetweenAmounts = U"+-/~–×x";
            // A colon or a point ends the attempt, so "12:30" and "4.99" stay whole.
            if (BetweenAmounts.find(char32_t(c)) == BetweenAmounts.npos) return text;
            shortened.append(text.substr(begin, at - begin));
        }
    }
    return shortened;
}

}  // namespace engine
