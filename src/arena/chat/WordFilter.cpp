// Masks listed words in a text, or counts them, with PCRE2 working on 32-bit units, so that match
// offsets are places of letters. Import turns each line of a list into a compiled Pattern;
// MatchReplace runs them in the order of the list, each on the text that earlier ones have already
// masked. The blank-insensitive patterns come last, on a copy without blanks, whose letters are
// then put back. The width has to be defined before pcre2.h is included, as it selects the
// functions and types behind the generic names.
#define PCRE2_CODE_UNIT_WIDTH 32
#include "arena/chat/WordFilter.h"

#include <pcre2.h>

#include "arena/chat/Letters.h"
#include "engine/base/Log.h"

namespace game {
namespace {

constexpr uint32_t MostSteps = 20000;  // of one pattern in one text: others' patterns and texts can't hold a frame up

bool IsBlank(char32_t c) { return c <= U' ' || c == 0x7F || c == 0x85 || c == 0xA0 || c == 0x3000 || (c >= 0x2000 && c <= 0x200B); }

std::u32string_view Trimmed(std::u32string_view text) {
    while (!text.empty() && IsBlank(text.front())) text.remove_prefix(1);
    while (!text.empty() && IsBlank(text.back())) text.remove_suffix(1);
    return text;
}

/// Without the wildcards of any length at both ends: they only make a match longer.
std::u32string_view TrimAnonymousLengthOfPatternCharsOnBothSides(std::u32string_view pattern) {
    const auto isAnyLength = [](char32_t c) { return c == U'*' || c == U'#'; };
    while (!pattern.empty() && isAnyLength(pattern.front())) pattern.remove_prefix(1);
    size_t end = 0;
    // An escaped wildcard is a letter and must survive at the end: "*cat\*#" becomes "cat\*", as
    // the escape moves the end behind its second character.
    for (size_t i = 0; i < pattern.size(); ++i) {
        const bool isEscape = pattern[i] == U'\\' && i + 1 < pattern.size();
        if (isEscape) ++i;
        if (isEscape || !isAnyLength(pattern[i])) end = i + 1;
    }
    return pattern.substr(0, end);
}

std::u32string ConvertExtendedPatternToRegexPattern(std::u32string_view pattern, bool forceNoSpacedExpression) {
    std::u32string regex;
    const auto literal = [&](char32_t c) {
        // Only marks with a meaning in a regular expression get a backslash; before a letter it
        // could create one, as in \d.
        if (std::u32string_view(U"\\^$.|?*+()[]{}#-").find(c) != std::u32string_view::npos) regex += U'\\';
        regex += c;
    };
    for (size_t i = 0; i < pattern.size(); ++i) {
        const char32_t c = pattern[i];
        // A backslash at the very end has nothing to escape and falls through to the last branch
        // as a literal.
        if (c == U'\\' && i + 1 < pattern.size()) literal(pattern[++i]);
        else if (c == U'#') regex += forceNoSpacedExpression ? U"\\S*?" : U".*?";
        else if (c == U'$') regex += forceNoSpacedExpression ? U"\\S" : U".";
        else if (c == U'*') regex += U"\\S*";
        else if (c == U'?') regex += U"\\S";
        else literal(c);
    }
    return regex;
}

}  // namespace

// Owns the compiled code, the buffer for its match offsets and its limits, and frees all three; a
// copy would free them twice. MatchReplace writes to the buffer although it is const, so one
// filter must not run on two threads at once.
struct WordFilter::Pattern {
    PatternType type;
    pcre2_code* code;
    pcre2_match_data* found;
    pcre2_match_context* limits;
    Pattern(PatternType t, pcre2_code* c)
        : type(t), code(c), found(pcre2_match_data_create_from_pattern(c, nullptr)), limits(pcre2_match_context_create(nullptr)) {
        // When the limit is reached, pcre2_match returns an error, which Apply takes for no match.
        pcre2_set_match_limit(limits, MostSteps);
    }
    ~Pattern() {
        pcre2_match_context_free(limits);
        pcre2_match_data_free(found);
        pcre2_code_free(code);
    }
    Pattern(const Pattern&) = delete;
};

WordFilter::WordFilter(const String& filterName) : _filterName(filterName) {}
WordFilter::~WordFilter() = default;

void WordFilter::Import(std::string_view bytes) {
    struct Options {
        PatternType type = DefaultPatternType;
        bool isExact = false;
    } usual;
    const std::u32string text = Letters::Of(bytes);
    int number = 0;
    for (size_t at = 0; at < text.size();) {
        const size_t end = std::min(text.find_first_of(U"\r\n", at), text.size());
        std::u32string_view line = Trimmed(std::u32string_view(text).substr(at, end - at));
        at = end + 1;
        ++number;
        // Starts from the options that earlier lines have set with a plus; each Import begins
        // again with the defaults.
        Options own = usual;
        // The closing stars are searched only behind the opening run, so a line of nothing but
        // stars has no options.
        const size_t close =
            line.starts_with(U"**") ? line.find(U"**", std::min(line.find_first_not_of(U'*'), line.size())) : std::u32string_view::npos;
        if (close != std::u32string_view::npos) {
            std::u32string_view tokens = line.substr(0, close);
            tokens.remove_prefix(std::min(tokens.find_first_not_of(U'*'), tokens.size()));
            line.remove_prefix(std::min(line.find_first_not_of(U'*', close), line.size()));
            line = Trimmed(line);
            while (!tokens.empty()) {
                const size_t comma = std::min(tokens.find(U','), tokens.size());
                std::u32string_view token = Trimmed(tokens.substr(0, comma));
                tokens.remove_prefix(std::min(comma + 1, tokens.size()));
                // In "**1+,cs**word" the 1 holds for this line and those after it, while cs holds
                // for this line only. Unknown tokens are passed over.
                const bool staysSo = token.ends_with(U'+');
                if (staysSo) token.remove_suffix(1);
                const auto set = [&](auto Options::* option, auto value) {
                    own.*option = value;
                    if (staysSo) usual.*option = value;
                };
                if (token == U"1") set(&Options::type, PatternType::Worded);
                else if (token == U"2") set(&Options::type, PatternType::Sentence);
                else if (token == U"3") set(&Options::type, PatternType::NoSpaced);
                else if (token == U"4") set(&Options::type, PatternType::Regex);
                else if (token == U"cs") set(&Options::isExact, true);
                else if (token == U"ci") set(&Options::isExact, false);
            }
        }
        // This comes after the options, so a line with options alone still changes what follows.
        if (line.empty() || line.starts_with(U"//") || line.starts_with(U"<<")) continue;

        std::u32string regex(line);
        if (own.type != PatternType::Regex) {
            const std::u32string_view core = TrimAnonymousLengthOfPatternCharsOnBothSides(line);
            if (core.empty()) continue;  // it would match whatever is said
            // A whole word keeps its outer wildcards, as the match has to reach from edge to edge:
            // "*cat*" masks all of "concat". Here # and $ can't cross a blank either.
            if (own.type == PatternType::Worded) regex = U"(?<!\\S)" + ConvertExtendedPatternToRegexPattern(line, true) + U"(?!\\S)";
            else regex = ConvertExtendedPatternToRegexPattern(core, own.type == PatternType::NoSpaced);
        }
        int error = 0;
        size_t where = 0;
        pcre2_code* code = pcre2_compile(reinterpret_cast<PCRE2_SPTR>(regex.data()), regex.size(),
                                         PCRE2_UTF | PCRE2_UCP | (own.isExact ? 0 : PCRE2_CASELESS), &error, &where, nullptr);
        // The patterns compiled before this line stay in use.
        if (!code)
            return LogError(std::string(_filterName.View()) + ": line " + std::to_string(number) +
                            " is no pattern; the list ends before it");
        // The result may be ignored: without JIT code pcre2_match interprets the pattern.
        pcre2_jit_compile(code, PCRE2_JIT_COMPLETE);
        _patterns.push_back(std::make_unique<Pattern>(own.type, code));
    }
}

void WordFilter::Apply(const Pattern& pattern, MatchReplaceResult& result, char32_t fillChar) const {
    const auto finds = [&pattern](const std::u32string& text, size_t at) {
        // The check is skipped, so the text must hold valid code points only, as Letters::Of
        // delivers them. Passing the whole text with an offset lets a lookbehind see the letters
        // before it.
        return pcre2_match(pattern.code, reinterpret_cast<PCRE2_SPTR>(text.data()), text.size(), at, PCRE2_NO_UTF_CHECK, pattern.found,
                           pattern.limits) >= 0;
    };
    if (!finds(result.text, 0)) return;  // as nearly always: nothing is copied for it
    // The search goes on in the unmasked copy, so that a pattern's own fill characters don't
    // influence its next match.
    const std::u32string before = result.text;
    for (size_t at = 0; at <= before.size() && finds(before, at);) {
        const size_t* range = pcre2_get_ovector_pointer(pattern.found);
        const size_t first = range[0], last = range[1];
        ++result.numMatches;
        for (size_t i = first; i < last; ++i)
            if (!IsBlank(before[i])) result.text[i] = fillChar;
        // An empty match doesn't advance by itself; the extra step keeps the loop from standing
        // still.
        at = std::max(last, at + (last == first));
    }
}

WordFilter::MatchReplaceResult WordFilter::MatchReplace(const std::u32string& text, int32_t maxNumMatches, char32_t fillChar) const {
    MatchReplaceResult result{0, text};
    // The limit is checked between patterns, not within Apply, so numMatches can end above it.
    for (const auto& pattern : _patterns)
        if (pattern->type != PatternType::NoSpaced && result.numMatches < maxNumMatches) Apply(*pattern, result, fillChar);
    if (result.numMatches >= maxNumMatches) return result;

    // Whoever writes a word with blanks between its letters has still written it.
    MatchReplaceResult dense{result.numMatches, {}};
    // With the pattern "cat", "c a t" becomes "cat" here, then "***", and returns as "* * *".
    // Neighbouring words join as well: "magic at" ends as "magi* **".
    for (const char32_t c : result.text)
        if (!IsBlank(c)) dense.text += c;
    for (const auto& pattern : _patterns)
        if (pattern->type == PatternType::NoSpaced && dense.numMatches < maxNumMatches) Apply(*pattern, dense, fillChar);
    size_t next = 0;
    // Apply replaces letters in place and keeps the length, so dense has exactly one letter for
    // each that isn't blank.
    for (char32_t& c : result.text)
        if (!IsBlank(c)) c = dense.text[next++];
    result.numMatches = dense.numMatches;
    return result;
}

}  // namespace game
