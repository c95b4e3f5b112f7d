/*
 * Cuts marked-up text into pieces that a label can show. TakePage takes one page at a time from a
 * remaining text, while Split lays out the whole and cuts it by lines. Both turn character numbers
 * into byte positions with PlaceOf, and Split has GetRestoredMsgs repeat the marks, so that each
 * page stands alone.
 */
#include "ui/TextPages.h"

#include <algorithm>

#include "engine/text/TextLayout.h"
#include "engine/ui/UILabel.h"

namespace game {
namespace {

/// The mark that begins there: [c], [FFCC88], [$name], [/x] or [-]. 0: none does.
size_t MarkAt(std::string_view text, size_t at) {
    const size_t end = text[at] == '[' ? text.find(']', at + 1) : std::string_view::npos;
    if (end == std::string_view::npos) return 0;
    const std::string_view inner = text.substr(at + 1, end - at - 1);
    const auto isWord = [](std::string_view word) {
        return !word.empty() && std::ranges::all_of(word, [](char c) { return std::isalnum(uint8_t(c)) || c == '_'; });
    };
    // Six letters, digits or underscores are enough for a colour; whether they are hex digits
    // isn't asked.
    const bool isMark = inner == "c" || inner == "-" || (inner.size() == 6 && isWord(inner)) ||
                        ((inner.starts_with('$') || inner.starts_with('/')) && isWord(inner.substr(1)));
    return isMark ? end + 1 - at : 0;
}

std::string MarksOf(std::string_view text) {
    std::string marks;
    for (size_t at = 0; at < text.size();) {
        // 0 where no mark begins: nothing is added then, and the walk goes on by one byte.
        const size_t length = MarkAt(text, at);
        marks += text.substr(at, length);
        at += std::max<size_t>(1, length);
    }
    return marks;
}

}  // namespace

// Steps over marks before it counts, so the result lies behind those in front of the character: in
// "[c]ab" character 0 is at 3 and character 1 at 4. Past the end it gives the text's size.
size_t TextPages::PlaceOf(std::string_view text, int character) {
    size_t at = 0;
    while (at < text.size()) {
        const size_t end = text[at] == '[' ? text.find_first_of(" []", at + 1) : std::string_view::npos;
        if (end != std::string_view::npos && text[end] == ']') {
            at = end + 1;
            continue;
        }
        if (character-- == 0) break;
        // Bytes of the form 10xxxxxx continue a UTF-8 character, so a cut never falls inside one.
        do ++at;
        while (at < text.size() && (uint8_t(text[at]) & 0xC0) == 0x80);
    }
    return at;
}

String TextPages::TakePage(const UILabel& label, String& rest) {
    constexpr std::string_view More = "...";
    const int fits = label.CharactersThatFit(rest);
    if (PlaceOf(rest.View(), fits) >= rest.size()) return std::exchange(rest, Empty);
    // Leaves room for the dots: of 20 characters that fit, 17 are kept. At least one is taken, or
    // the rest would never get shorter.
    const size_t cut = PlaceOf(rest.View(), std::max(fits - int(More.size()), 1));
    // No word is torn, unless it fills the page.
    const size_t blank = rest.View().substr(0, cut + 1).rfind(' ');
    // A blank at the very start doesn't count, since the page before it would be empty.
    const bool isBetweenWords = blank != std::string_view::npos && blank > 0;
    const String page = rest.substr(0, isBetweenWords ? blank : cut).append(More);
    rest = rest.substr(isBetweenWords ? blank + 1 : cut);
    return page;
}

// "[FFCC88]ab" and "c[-]" become "[FFCC88]ab[-]" and "[FFCC88]c[-]".
List<String> TextPages::GetRestoredMsgs(const List<String>& pages) {
    std::vector<std::string> marks;
    for (const String& page : pages) marks.push_back(MarksOf(page.View()));
    List<String> restored = Empty;
    for (size_t i = 0; i < pages.size(); ++i) {
        std::string text;
        for (size_t before = 0; before < i; ++before) text += marks[before];
        text += pages[i].View();
        for (size_t after = i + 1; after < pages.size(); ++after) text += marks[after];
        restored.push_back(text);
    }
    return restored;
}

// The label keeps the whole text afterwards. linesPerPage must be above 0, since the loop advances
// by it.
List<String> TextPages::Split(UILabel& label, const String& text, int linesPerPage) {
    label.SetText(text);
    const std::string whole(label.Text().View());
    TextOptions options = label.Options();
    options.maxLines = 0;
    options.width = float(label.Width());
    TextLayout layout;
    layout.Set(whole, options);
    List<String> pages = Empty;
    const auto& lines = layout.Lines();
    for (size_t first = 0; first < lines.size(); first += size_t(linesPerPage)) {
        const size_t next = first + size_t(linesPerPage);
        // The first page starts at byte 0, because PlaceOf would step over the marks that open the
        // text.
        const size_t from = first == 0 ? 0 : PlaceOf(whole, int(lines[first].firstCharacter));
        const size_t to = next < lines.size() ? PlaceOf(whole, int(lines[next].firstCharacter)) : whole.size();
        pages.push_back(whole.substr(from, to - from));
    }
    return GetRestoredMsgs(pages);
}

}  // namespace game
