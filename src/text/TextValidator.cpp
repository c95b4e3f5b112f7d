/*
 * Tests text against sorted tables of characters that Init reads through the readTable callback.
 * LoadValidChars turns a file's bytes into such a table, and GetInvalidGlyphCharIndex looks each
 * character up in it. IsValidString uses both font tables and the caller's extra characters, while
 * IsValidName uses only the table for names. readTable has to be set before Init, or the tables
 * stay null and set no limits.
 */
#include "text/TextValidator.h"

#include <algorithm>

#include "engine/object/Members.h"
#include "engine/text/TextLayout.h"
#include "text/StringUtil.h"

namespace game {

MEMBERS(TextValidator)

void TextValidator::Init() {
    fontValidChars = LoadValidChars("text/Validation/FontValidChars", true);
    fontInvalidChars = LoadValidChars("text/Validation/FontInvalidChars", false);
    nameValidChars = LoadValidChars("text/Validation/NameValidChars", false);
}

bool TextValidator::IsValidString(const String& text, const Characters& extra) const {
    return GetInvalidGlyphCharIndex(text, fontValidChars, fontInvalidChars, extra) < 0;
}
bool TextValidator::IsValidName(const String& text) const { return GetInvalidGlyphCharIndex(text, nameValidChars, nullptr, nullptr) < 0; }

int32_t TextValidator::GetInvalidGlyphCharIndex(const String& text, const Characters& whitelist, const Characters& blacklist,
                                                const Characters& extra) {
    // Binary search needs sorted tables. The extra characters are looked up with Contains and may
    // stand in any order.
    const auto has = [](const Characters& table, int32_t c) { return std::binary_search(table.begin(), table.end(), c); };
    int32_t index = 0;
    for (size_t at = 0; at < text.size();) {
        const auto c = int32_t(NextCharacter(text, at));
        const bool isPair = c > 0xFFFF;
        // Extra can't excuse a character above 0xFFFF; that one is always tested.
        if (isPair || !extra.Contains(c)) {
            const bool isMissing = !whitelist.empty() && !StringUtil::IsWhiteSpace(c) && !has(whitelist, c);
            // White space is excused from the whitelist only: the blacklist can still refuse it,
            // and a tab or line break fails as below 32.
            if (c < 32 || isMissing || has(blacklist, c)) return index;
        }
        // A character above 0xFFFF takes two units, so what follows one at index 1 has index 3.
        index += isPair ? 2 : 1;
    }
    return -1;
}

TextValidator::Characters TextValidator::LoadValidChars(const String& path, bool includeWhitespace) {
    const std::optional<std::string> file = readTable ? readTable(path) : std::nullopt;
    if (!file) return nullptr;

    const std::string_view bytes = *file;
    Characters found = Empty;
    if (bytes.size() > 3 && bytes.starts_with("\xEF\xBB\xBF")) {
        for (size_t at = 3; at < bytes.size();) found.push_back(int32_t(NextCharacter(bytes, at)));
    } else {
        const bool bigEndFirst = bytes.starts_with("\xFE\xFF");
        // Starts behind the byte-order mark, if there is one; an odd byte at the end is left out.
        for (size_t at = bigEndFirst || bytes.starts_with("\xFF\xFE") ? 2 : 0; at + 1 < bytes.size(); at += 2) {
            const auto first = static_cast<unsigned char>(bytes[at]), second = static_cast<unsigned char>(bytes[at + 1]);
            // The bytes 0x41 0x00 give 0x41 with the little end first, and 0x4100 with the big end
            // first.
            const int32_t unit = bigEndFirst ? first << 8 | second : second << 8 | first;
            // Line breaks that merely divide the file are below 32 and don't become characters of
            // the table.
            if (unit >= 32 && (includeWhitespace || !StringUtil::IsWhiteSpace(unit))) found.push_back(unit);
        }
    }
    // The order is needed by the binary search, and it brings duplicates together for unique to
    // drop.
    std::sort(found.begin(), found.end());
    found.erase(std::unique(found.begin(), found.end()), found.end());
    return found;
}

}  // namespace game
