/*
 * Replaces each particle mark, such as "(을)를", with the form that fits the syllable before it.
 * ReplaceJosa goes from one "(" to the next, and where a known mark begins it searches backwards
 * for the nearest Korean sign and checks whether that ends in a consonant. Text between the marks
 * is copied unchanged.
 */
#include "text/KoreanUtil.h"

#include <cstdint>

namespace game {
namespace {

struct JosaPair {
    std::string_view mark;
    const char *closed, *open;  // after a syllable that ends in a consonant, and otherwise
    bool rieulCountsAsOpen = false;
};
constexpr JosaPair pairs[] = {{"(이)가", "이", "가"}, {"(와)과", "과", "와"},   {"(을)를", "을", "를"},         {"(은)는", "은", "는"},
                              {"(아)야", "아", "야"}, {"(이)여", "이여", "여"}, {"(으)로", "으로", "로", true}, {"(이)라", "이라", "라"}};

constexpr uint32_t FirstSyllable = 0xAC00, LastSyllable = 0xD7A3, Finals = 28, Rieul = 8;

// The first range holds single letters. They end the backward search, but EndsInConsonant counts
// them as open.
bool IsKorean(uint32_t sign) { return (sign >= 0x3130 && sign <= 0x318F) || (sign >= FirstSyllable && sign <= 0xD7AF); }

/// The nearest Korean sign before `end`; 0 when there is none. Korean signs are three bytes long, so no others need decoding.
uint32_t FindPrevKorean(std::string_view text, size_t end) {
    for (size_t at = end; at-- > 0;) {
        // Only a byte of the form 0xE? begins a three-byte sign. The second test keeps the read
        // before `end`.
        if (uint8_t(text[at]) >> 4 != 0xE || at + 3 > end) continue;
        const uint32_t sign = (text[at] & 0xFu) << 12 | (text[at + 1] & 0x3Fu) << 6 | (text[at + 2] & 0x3Fu);
        if (IsKorean(sign)) return sign;
    }
    return 0;
}

bool EndsInConsonant(uint32_t sign, bool rieulCountsAsOpen) {
    if (sign < FirstSyllable || sign > LastSyllable) return false;
    // Unicode orders the syllables in runs of 28, one for each final, with 0 for none. 길 is 568
    // after the first, and 568 % 28 is 8, the rieul, so it takes "로" and not "으로".
    const uint32_t final = (sign - FirstSyllable) % Finals;
    return final != 0 && !(rieulCountsAsOpen && final == Rieul);
}

const JosaPair* PairAt(std::string_view text) {
    for (const JosaPair& pair : pairs)
        if (text.starts_with(pair.mark)) return &pair;
    return nullptr;
}

}  // namespace

String KoreanUtil::ReplaceJosa(std::string_view text) {
    std::string out;
    size_t copied = 0;
    for (size_t at = text.find('('); at != text.npos; at = text.find('(', at)) {
        const JosaPair* pair = PairAt(text.substr(at));
        if (!pair) {
            ++at;
            continue;
        }
        out += text.substr(copied, at - copied);
        // A mark at the very start takes the closed form; one with text but no Korean before it
        // takes the open form.
        out += at == 0 || EndsInConsonant(FindPrevKorean(text, at), pair->rieulCountsAsOpen) ? pair->closed : pair->open;
        copied = at += pair->mark.size();
    }
    // Still 0 only if no mark was replaced, since a replaced one moves it past itself.
    if (copied == 0) return text;
    return out += text.substr(copied);
}

}  // namespace game
