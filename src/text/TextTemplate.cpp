/*
 * Fills the names in angle brackets in two passes. WithSubTexts first puts in other texts from the
 * Localizer, then Expand asks its callback for each remaining name, from left to right. Key takes
 * such a name apart for whoever answers, and its Error, thrown inside the callback, makes Expand
 * give up the whole text.
 */
#include "text/TextTemplate.h"

#include <charconv>

#include "text/Localizer.h"

namespace game {
namespace {

/// Texts come from outside: one that names itself must end some time.
constexpr int MostTokens = 1000;

bool IsWordSign(char sign) {
    return (sign >= 'a' && sign <= 'z') || (sign >= 'A' && sign <= 'Z') || (sign >= '0' && sign <= '9') || sign == '_' || sign < 0;
}

std::string_view Trimmed(std::string_view text) {
    while (!text.empty() && (text.front() == ' ' || text.front() == '\t')) text.remove_prefix(1);
    while (!text.empty() && (text.back() == ' ' || text.back() == '\t')) text.remove_suffix(1);
    // std::from_chars takes no leading plus, so "+3" is read as "3".
    if (text.size() > 1 && text.front() == '+') text.remove_prefix(1);
    return text;
}

}  // namespace

TextTemplate::Key::Key(std::string_view text) {
    const size_t open = text.find('['), dot = text.find('.');
    if (open != text.npos) {
        const size_t close = text.find(']', open);
        if (close == text.npos) throw Error("'[' without ']'");
        const std::string_view number = Trimmed(text.substr(open + 1, close - open - 1));
        const auto read = std::from_chars(number.data(), number.data() + number.size(), index);
        isNumber = read.ec == std::errc() && read.ptr == number.data() + number.size();
        // Brackets without a readable number give index 0 with isNumber false, which differs from
        // the -1 of a key without brackets.
        if (!isNumber) index = 0;
    } else if (dot == text.npos) {
        throw Error("neither '[' nor '.'");
    }
    // "Op[2].dmg[0].weight" gives family "op", index 2 and rest "dmg[0].weight". The family is a
    // copy, but rest views the caller's text, which must outlive the Key.
    family = text.substr(0, open != text.npos ? open : dot);
    for (char& sign : family)
        if (sign >= 'A' && sign <= 'Z') sign = char(sign + 32);
    rest = dot == text.npos ? text : text.substr(dot + 1);
}

std::string TextTemplate::WithSubTexts(std::string_view text) {
    std::string out(text);
    // Marks are looked for in the given text and replaced in the copy, so positions here stay
    // valid while the copy changes length.
    for (size_t at = text.find("<#"); at != text.npos; at = text.find("<#", at + 2)) {
        size_t end = at + 2;
        while (end < text.size() && IsWordSign(text[end])) ++end;
        if (end == at + 2 || end == text.size() || text[end] != '>') continue;
        const std::string_view mark = text.substr(at, end + 1 - at), name = text.substr(at + 2, end - at - 2);
        const String own = "SkillAbilSubStr_" + std::string(name);
        // A key with the prefix goes before one that is the bare name.
        const String words = Localizer::LT(Localizer::Contains(own) ? own.View() : name);
        // Skipping the inserted words keeps a text that names itself from being replaced without
        // end.
        for (size_t found = 0; (found = out.find(mark, found)) != out.npos; found += words.size()) out.replace(found, mark.size(), words);
    }
    return out;
}

String TextTemplate::Expand(std::string_view text, const Func<String(std::string_view key)>& value) {
    std::string out = WithSubTexts(text);
    int tokens = 0;
    // The position doesn't move on after a replacement, so a value that holds "<b>" has that name
    // filled next.
    for (size_t at = out.find('<'); at != out.npos; at = out.find('<', at)) {
        const size_t end = out.find('>', at);
        // A bracket left open, or more than MostTokens replacements, gives up the text as well.
        if (end == out.npos || ++tokens > MostTokens) return Unknown;
        try {
            out.replace(at, end + 1 - at, value(std::string(out, at + 1, end - at - 1)));
        } catch (const Error&) {
            return Unknown;
        }
    }
    return out;
}

}  // namespace game
