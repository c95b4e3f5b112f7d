#include "text/SimpleNameFilter.h"

#include <algorithm>

#include "engine/text/TextLayout.h"

namespace game {
namespace {

/// Capitals of Latin and Greek as small letters: the alphabets that names are written in.
uint32_t Small(uint32_t c) {
    if ((c >= 'A' && c <= 'Z') || (c >= 0xC0 && c <= 0xDE && c != 0xD7) || (c >= 0x391 && c <= 0x3A9)) return c + 32;
    if (c == 0x178) return 0xFF;
    const bool isOddCapital = (c >= 0x139 && c <= 0x148) || (c >= 0x179 && c <= 0x17E);
    const bool isEvenCapital = (c >= 0x100 && c <= 0x137 && c != 0x130 && c != 0x131) || (c >= 0x14A && c <= 0x177);
    return (isOddCapital && c % 2 == 1) || (isEvenCapital && c % 2 == 0) ? c + 1 : c;
}
String Small(const String& text) {
    String small = Empty;
    for (size_t at = 0; at < text.size();) AppendCharacter(small, Small(NextCharacter(text, at)));
    return small;
}

}  // namespace

SimpleNameFilter::SimpleNameFilter(const String& expression, bool ignoreCase) : rawFilterText(expression), _ignoreCase(ignoreCase) {
    constexpr std::string_view Separators = "\t\n\r ";
    const std::string_view text = rawFilterText.View();
    for (size_t at = text.find_first_not_of(Separators); at < text.size(); at = text.find_first_not_of(Separators, at)) {
        const bool isExcluded = text[at] == '!' || text[at] == '`';
        if (isExcluded && ++at == text.size()) break;
        const bool isQuoted = text[at] == '"';
        if (isQuoted) ++at;

        const size_t end = std::min(isQuoted ? text.find('"', at) : text.find_first_of(Separators, at), text.size());
        String word = text.substr(at, end - at);
        std::replace(word.begin(), word.end(), '+', ' ');
        if (!word.empty()) (isExcluded ? excTexts : incTexts).push_back(_ignoreCase ? Small(word) : word);
        at = end + (isQuoted ? 1 : 0);
    }
}

bool SimpleNameFilter::IsMatch(const String& name) const {
    const String searched = _ignoreCase ? Small(name) : name;
    const auto occurs = [&](const String& word) { return searched.find(word) != searched.npos; };
    return std::ranges::all_of(incTexts, occurs) && std::ranges::none_of(excTexts, occurs);
}

}  // namespace game
