/*
 * Turns UTF-8 into one char32_t per letter and back, so that other code can count and replace
 * letters by index, and shortens text to a number of UTF-16 units without splitting a letter.
 */
#include "arena/chat/Letters.h"

namespace game {

std::u32string Letters::Of(std::string_view text) {
    std::u32string letters;
    letters.reserve(text.size());
    for (size_t i = 0; i < text.size();) {
        const auto first = uint8_t(text[i++]);
        // How many bytes must follow the first one; -1 marks a byte that can't begin a letter.
        const int more = first < 0x80                    ? 0
                         : first >= 0xF0 && first < 0xF5 ? 3
                         : first >= 0xE0 && first < 0xF0 ? 2
                         : first >= 0xC2 && first < 0xE0 ? 1
                                                         : -1;
        // The first byte keeps 5, 4 or 3 bits for 1, 2 or 3 following bytes: E2 82 AC starts with
        // 2 and ends as 0x20AC.
        char32_t letter = more <= 0 ? first : first & (0x3F >> more);
        int read = 0;
        // A byte that doesn't continue the letter isn't consumed: E2 82 41 gives U+FFFD and then
        // "A".
        for (; read < more && i < text.size() && (uint8_t(text[i]) & 0xC0) == 0x80; ++read)
            letter = letter << 6 | (uint8_t(text[i++]) & 0x3F);
        const bool isWrong = read != more || letter > 0x10FFFF || (letter >= 0xD800 && letter < 0xE000);
        letters += isWrong ? U'\uFFFD' : letter;
    }
    return letters;
}

String Letters::ToText(std::u32string_view letters) {
    std::string text;
    for (const char32_t c : letters) {
        if (c < 0x80) text += char(c);
        else if (c < 0x800) text += {char(0xC0 | c >> 6), char(0x80 | (c & 0x3F))};
        else if (c < 0x10000) text += {char(0xE0 | c >> 12), char(0x80 | (c >> 6 & 0x3F)), char(0x80 | (c & 0x3F))};
        else text += {char(0xF0 | c >> 18), char(0x80 | (c >> 12 & 0x3F)), char(0x80 | (c >> 6 & 0x3F)), char(0x80 | (c & 0x3F))};
    }
    return text;
}

String Letters::First16(const String& text, int32_t units) {
    std::u32string letters = Of(text.View());
    size_t count = 0;
    // Letters from 0x10000 up take two units: with 2 units left after none used, "a" fits and an
    // emoji behind it doesn't.
    for (; count < letters.size(); ++count)
        if ((units -= letters[count] >= 0x10000 ? 2 : 1) < 0) break;
    return ToText(std::u32string_view(letters).substr(0, count));
}

}  // namespace game
