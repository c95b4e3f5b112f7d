#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/String.h"

namespace game {

/// Tests of characters and of what players type. Lengths count 16-bit units.
struct StringUtil {
    static bool HasSpace(const String& text) { return text.find(' ') != text.npos; }
    static bool IsGreaterLength(const String& text, int32_t length) { return int64_t(text.Length16()) > length; }
    static bool IsLessLength(const String& text, int32_t length) { return int64_t(text.Length16()) < length; }

    static bool IsWhiteSpace(int32_t c);
    /// Without white space at both ends: what is pasted, or finished by a telephone's keyboard, often has some.
    static String Trimmed(const String& text);
    /// `isConsonantVowel`: single letters, as they stand before they are joined, count too.
    static bool IsKorean(int32_t c, bool isConsonantVowel);
    static bool IsCJK(int32_t c);
    static bool IsEnglish(int32_t c) { return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); }
    static bool IsNumber(int32_t c) { return c >= '0' && c <= '9'; }
    /// Capitals of Latin and Greek as small letters: the alphabets that names are written in.
    static uint32_t ToSmall(uint32_t c);
    /// Below 0 where `a` comes first in a list from A to Z: capitals and accents count only between names that are otherwise alike.
    static int CompareNames(const String& a, const String& b);
    /// Where Korean is read: only Korean, English letters and digits. Elsewhere everything.
    static bool IsAllowString(const String& text, bool isConsonantVowel);

    /// For receivers that know only characters of one 16-bit unit: each other one becomes `replacement`.
    static String ReplaceSurrogates(const String& text, const String& replacement);

    /// Puts the player's name in the place of every "[username]".
    static String StringMecroFormat(const String& text);
    /// Set by whoever knows it.
    static inline Func<String()> userName;
};

}  // namespace game
