/*
 * Holds the table of the kinds of parts with the words each understands, and answers questions
 * about it: which kind a name means, whether a word fits a kind, and which known word a misspelt
 * one is closest to. The words stand in the table as plain text and are split anew at each
 * question.
 */
#include "tools/content/layout/Vocabulary.h"

#include <algorithm>
#include <sstream>
#include <utility>

#include "tools/content/layout/LayoutFiles.h"

namespace content {
namespace {

// Every kind takes these besides its own words.
constexpr const char* Group = "row column grid stack gap padding align justify columns ground over calls class";

// After the words come width, height, and whether it fills either: a button is 60 high and fills
// the width, but not the height.
const KindOfPart Kinds[] = {
    // whole files
    {"view", "backdrop path"},
    {"context", "path"},
    {"popup", "title path"},
    {"tooltip", "path"},
    {"object", "path layer"},
    // groups
    {"row", ""},
    {"column", ""},
    {"grid", ""},
    {"stack", ""},
    {"panel", "is path params"},
    {"group", ""},
    {"scroll", "runs", 0, 0, true, true},
    // what is shown
    {"text", "says look size font color lines outline values", 0, 0, true},
    {"sign", "size color", 24, 24},
    {"sprite", "shows size color", 42, 42},
    {"picture", "shows size round", 0, 0, true, true},
    {"figure", "shows size", 0, 0, true, true},
    {"model", "", 0, 0, true, true},
    {"gauge", "fill value", 0, 22, true},
    {"line", "color"},
    {"space", ""},
    // what is touched
    {"button", "says look sign size font cost gain", 0, 60, true},
    {"round", "sign look says", 56, 60},
    {"switch", "on", 72, 48},
    {"slider", "value", 0, 36, true},
    {"field", "hint", 0, 52, true},
    {"tabs", "keys look size", 0, 44, true},
    {"list", "entry cell rows runs scroll scrollBar", 0, 0, true, true},
    {"template", "size"},
};

}  // namespace

bool IsFlowWord(std::string_view word) { return word == "row" || word == "column" || word == "grid" || word == "stack"; }

// Points into the table, so the result stays valid; null when no kind has that name.
const KindOfPart* FindKind(std::string_view name) {
    for (const KindOfPart& kind : Kinds)
        if (kind.name == name) return &kind;
    return nullptr;
}
std::vector<std::string> KindNames() {
    std::vector<std::string> names;
    for (const KindOfPart& kind : Kinds) names.emplace_back(kind.name);
    return names;
}
// The kind's own name comes first, and may come twice, as for "row", which is in Group too.
std::vector<std::string> WordsOfKind(const KindOfPart& kind) {
    std::vector<std::string> words{kind.name};
    std::istringstream in(std::string(kind.words) + " " + Group);
    for (std::string word; in >> word;) words.push_back(word);
    return words;
}
bool Knows(const KindOfPart& kind, std::string_view word) {
    if (word == "group") return false;  // no word of layouts: a part without a kind is one, and its record may have such a member
    const std::vector<std::string> words = WordsOfKind(kind);
    return IsCommonWord(word) || std::find(words.begin(), words.end(), word) != words.end();
}

std::string NearestOf(std::string_view word, const std::vector<std::string>& known) {
    const std::string* nearest = nullptr;
    // One more than the edits allowed, as only less is taken: 2 for up to 8 letters, 3 for 9. On a
    // tie the earlier word stays.
    size_t least = std::max<size_t>(2, word.size() / 3) + 1;
    for (const std::string& other : known) {
        std::vector<size_t> row(other.size() + 1);
        for (size_t i = 0; i <= other.size(); ++i) row[i] = i;
        for (size_t i = 1; i <= word.size(); ++i) {
            // Edit distance with a single row: `before` keeps the value diagonally above, which
            // the row itself has already overwritten.
            size_t before = std::exchange(row[0], i);
            for (size_t k = 1; k <= other.size(); ++k) {
                const bool isSame =
                    std::tolower(static_cast<unsigned char>(word[i - 1])) == std::tolower(static_cast<unsigned char>(other[k - 1]));
                // row[k] is still from the letter before, row[k - 1] already from this one. So
                // "buton" comes to 1 from "button".
                before = std::exchange(row[k], std::min({row[k] + 1, row[k - 1] + 1, before + !isSame}));
            }
        }
        if (row.back() < least) least = row.back(), nearest = &other;
    }
    return nearest ? ": did you mean \"" + *nearest + "\"?" : "";
}

}  // namespace content
