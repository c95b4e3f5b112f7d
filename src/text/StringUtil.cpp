/*
 * Works on UTF-8 text one character at a time: NextCharacter gives the character at a byte
 * position and moves the position behind it. Ranges of character numbers answer what kind a
 * character is. CompareNames puts ToSmall and ToPlain in a row to compare letters without case or
 * accents. IsAllowString depends on the current language, and StringMecroFormat on the userName
 * callback.
 */
#include "text/StringUtil.h"

#include <algorithm>

#include "core/SystemLanguageUtil.h"
#include "engine/text/TextLayout.h"
#include "text/Localizer.h"

namespace game {
namespace {

struct Range {
    int32_t first, last;
};
template <size_t N>
bool IsIn(const Range (&ranges)[N], int32_t c) {
    for (const Range& range : ranges)
        if (c >= range.first && c <= range.last) return true;
    return false;
}

/// A small letter without what is written over or below it.
uint32_t ToPlain(uint32_t c) {
    constexpr std::string_view FromC0 =
        "aaaaaaaceeeeiiiidnooooo*ouuuuytsaaaaaaaceeeeiiiidnooooo/ouuuuyty"
        "aaaaaaccccccccddddeeeeeeeeeegggggggghhhhiiiiiiiiiiiijjkkkllllllllllnnnnnnnnnoooooooorrrrrrssssssssttttttuuuuuuuuuuuuwwyyyzzzzzzs";
    // The table is read by distance from 0xC0, so 0xE9 gives "e". The two signs fill places in it
    // only to keep the distances right, and are returned unchanged.
    constexpr uint32_t First = 0xC0, Times = 0xD7, Divided = 0xF7;
    return c < First || c >= First + FromC0.size() || c == Times || c == Divided ? c : uint32_t(FromC0[c - First]);
}

}  // namespace

bool StringUtil::IsWhiteSpace(int32_t c) {
    constexpr Range spaces[] = {{9, 13},          {32, 32},         {0x85, 0x85},     {0xA0, 0xA0},     {0x1680, 0x1680},
                                {0x2000, 0x200A}, {0x2028, 0x2029}, {0x202F, 0x202F}, {0x205F, 0x205F}, {0x3000, 0x3000}};
    return IsIn(spaces, c);
}

String StringUtil::Trimmed(const String& text) {
    // These starting values leave first at or behind end when nothing but white space is found,
    // which gives an empty result.
    size_t first = text.size(), end = 0;
    for (size_t at = 0; at < text.size();) {
        const size_t start = at;
        if (IsWhiteSpace(int32_t(NextCharacter(text, at)))) continue;
        first = std::min(first, start);
        // End moves behind each visible character, so white space between words is kept: " a b "
        // gives first 1 and end 4.
        end = at;
    }
    return first < end ? String(text.View().substr(first, end - first)) : String(Empty);
}

uint32_t StringUtil::ToSmall(uint32_t c) {
    if ((c >= 'A' && c <= 'Z') || (c >= 0xC0 && c <= 0xDE && c != 0xD7) || (c >= 0x391 && c <= 0x3A9)) return c + 32;
    if (c == 0x178) return 0xFF;
    // From here capitals and small letters alternate. In these two runs the capital is odd, as in
    // 0x139 and 0x13A; in the others it is even, as in 0x100 and 0x101.
    const bool isOddCapital = (c >= 0x139 && c <= 0x148) || (c >= 0x179 && c <= 0x17E);
    // 0x130 and 0x131 are no such pair, so both stay as they are.
    const bool isEvenCapital = (c >= 0x100 && c <= 0x137 && c != 0x130 && c != 0x131) || (c >= 0x14A && c <= 0x177);
    return (isOddCapital && c % 2 == 1) || (isEvenCapital && c % 2 == 0) ? c + 1 : c;
}

int StringUtil::CompareNames(const String& a, const String& b) {
    for (size_t i = 0, k = 0; i < a.size() || k < b.size();) {
        // A name that has ended counts as 0, so "Ann" comes before "Anna".
        const uint32_t ours = i < a.size() ? ToPlain(ToSmall(NextCharacter(a, i))) : 0;
        const uint32_t theirs = k < b.size() ? ToPlain(ToSmall(NextCharacter(b, k))) : 0;
        if (ours != theirs) return ours < theirs ? -1 : 1;
    }
    // Names alike but for case or accents are told apart by their bytes, so 0 means identical
    // text.
    return a.View().compare(b.View());
}

bool StringUtil::IsKorean(int32_t c, bool isConsonantVowel) {
    return (c >= 0xAC00 && c <= 0xD7AF) || (isConsonantVowel && c >= 0x3130 && c <= 0x318F);
}

bool StringUtil::IsCJK(int32_t c) {
    constexpr Range ranges[] = {{0x2E80, 0x2FDF},   {0x3040, 0x31FF},   {0x3400, 0x4DB5},   {0x4E00, 0x9FD5},
                                {0xAC00, 0xD7AF},   {0xF900, 0xFAFF},   {0x20000, 0x2A6D6}, {0x2A700, 0x2B734},
                                {0x2B740, 0x2B81D}, {0x2B820, 0x2CEAF}, {0x2CEB0, 0x2EBE0}};
    return IsIn(ranges, c);
}

bool StringUtil::IsAllowString(const String& text, bool isConsonantVowel) {
    if (Localizer::CurLanguage() != SystemLanguageId::Korean) return true;
    for (size_t at = 0; at < text.size();) {
        const auto c = int32_t(NextCharacter(text, at));
        // A space or a punctuation mark fails here too; an empty text passes.
        if (!IsKorean(c, isConsonantVowel) && !IsEnglish(c) && !IsNumber(c)) return false;
    }
    return true;
}

String StringUtil::ReplaceSurrogates(const String& text, const String& replacement) {
    // Null stays null, while an empty text stays empty.
    if (text.IsNull()) return nullptr;
    String replaced = Empty;
    for (size_t at = 0; at < text.size();) {
        const size_t start = at;
        const uint32_t c = NextCharacter(text, at);
        // 0xFFFD may also be written in the text itself. Its own three bytes show that, and then
        // it is kept.
        const bool isUnreadable = c == 0xFFFD && text.View().substr(start, 3) != "\uFFFD";  // half a character, too
        if (c > 0xFFFF || isUnreadable) replaced += replacement;
        else replaced.append(text, start, at - start);
    }
    return replaced;
}

String StringUtil::StringMecroFormat(const String& text) {
    constexpr std::string_view Macro = "[username]";
    size_t at = text.find(Macro);
    if (at == text.npos) return text;

    const String name = userName ? userName() : String(Empty);
    String filled = text;
    // The search goes on behind the inserted name. A name that holds "[username]" would otherwise
    // be replaced without end.
    for (; at != filled.npos; at = filled.find(Macro, at + name.size())) filled.replace(at, Macro.size(), name);
    return filled;
}

}  // namespace game
