/*
 * Masks banned words in a text, or says whether it holds one, by two passes over its letters.
 * Allowed words are blanked first, so that a banned word within them can't match; then the banned
 * list is applied to what is left. Both filters last between calls and are built again only when
 * their list has changed. An empty text or an empty banned list ends either call before a filter
 * is asked for.
 */
#include "arena/chat/WordScreen.h"

#include <climits>

#include "arena/chat/Letters.h"
#include "arena/chat/WordFilter.h"
#include "content/WordLists.h"

namespace game {
namespace {

/// A filter of whatever list there is now.
struct Current {
    const char* name;
    const String& list;
    String known = Empty;
    std::unique_ptr<WordFilter> filter = nullptr;

    const WordFilter& Get() {
        // Compares the list's whole content, so one set again to the same words keeps its filter.
        // `!filter` covers a first call with an empty list, which would equal the initial `known`.
        // A rebuild ends the former filter, and with it any reference to it.
        if (!filter || known != list) {
            known = list;
            filter = std::make_unique<WordFilter>(name);
            filter->Import(known.View());
        }
        return *filter;
    }
};
Current black{"BlackWords", WordLists::banned}, white{"WhiteWords", WordLists::allowed};

}  // namespace

String WordScreen::Filter(const String& text) {
    if (text.empty() || WordLists::banned.empty()) return text;
    const std::u32string given = Letters::Of(text.View());
    const std::u32string shielded = white.Get().MatchReplace(given, INT_MAX, U' ').text;
    std::u32string masked = black.Get().MatchReplace(shielded, INT_MAX, U'*').text;
    // Gives back the letters that the first pass blanked. The shared index needs both passes to
    // keep the number of letters. With "hello" allowed and "hell" banned, "hello" becomes five
    // blanks, nothing is masked, and this loop restores "hello".
    for (size_t i = 0; i < given.size(); ++i)
        if (shielded[i] != given[i]) masked[i] = given[i];
    return Letters::ToText(masked);
}

bool WordScreen::IsBanned(const String& text) {
    if (text.empty() || WordLists::banned.empty()) return false;
    // The blanks needn't be undone here, since only the verdict leaves the method.
    return black.Get().IsMatch(white.Get().MatchReplace(Letters::Of(text.View()), INT_MAX, U' ').text);
}

}  // namespace game
