/*
 * Splits a search expression once, in the constructor, into words that must occur and words that
 * must not; IsMatch then only looks for them. With ignoreCase both the stored words and the name
 * are made small, so the two sides have to be treated alike.
 */
#include "text/SimpleNameFilter.h"

#include <algorithm>

#include "engine/text/TextLayout.h"
#include "text/StringUtil.h"

namespace game {
namespace {

String Small(const String& text) {
    String small = Empty;
    for (size_t at = 0; at < text.size();) AppendCharacter(small, StringUtil::ToSmall(NextCharacter(text, at)));
    return small;
}

}  // namespace

SimpleNameFilter::SimpleNameFilter(const String& expression, bool ignoreCase) : rawFilterText(expression), _ignoreCase(ignoreCase) {
    constexpr std::string_view Separators = "\t\n\r ";
    const std::string_view text = rawFilterText.View();
    for (size_t at = text.find_first_not_of(Separators); at < text.size(); at = text.find_first_not_of(Separators, at)) {
        const bool isExcluded = text[at] == '!' || text[at] == '`';
        // A mark that ends the expression has no word to exclude.
        if (isExcluded && ++at == text.size()) break;
        const bool isQuoted = text[at] == '"';
        if (isQuoted) ++at;

        // A quote that isn't closed runs to the end of the expression, as find's npos is cut to
        // the size.
        const size_t end = std::min(isQuoted ? text.find('"', at) : text.find_first_of(Separators, at), text.size());
        String word = text.substr(at, end - at);
        std::replace(word.begin(), word.end(), '+', ' ');
        if (!word.empty()) (isExcluded ? excTexts : incTexts).push_back(_ignoreCase ? Small(word) : word);
        // Steps over the closing quote, which would otherwise open a new word.
        at = end + (isQuoted ? 1 : 0);
    }
}

bool SimpleNameFilter::IsMatch(const String& name) const {
    const String searched = _ignoreCase ? Small(name) : name;
    const auto occurs = [&](const String& word) { return searched.find(word) != searched.npos; };
    // An empty list sets no condition, so an empty expression matches every name.
    return std::ranges::all_of(incTexts, occurs) && std::ranges::none_of(excTexts, occurs);
}

}  // namespace game
