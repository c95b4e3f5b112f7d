#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// A list of words that are masked, or found. One pattern a line; `**1+,cs**word` says how it and those after it match.
///
/// The types: 0 anywhere, also spelled with blanks; 1 only as a whole word; 2 anywhere, blanks counting; 3 a regular expression.
/// In the others * and # stand for any letters, ? and $ for one, and \ takes their meaning away.
class WordFilter {
public:
    enum class PatternType : uint8_t { NoSpaced, Worded, Sentence, Regex };
    static constexpr PatternType DefaultPatternType = PatternType::NoSpaced;
    struct MatchReplaceResult {
        int32_t numMatches = 0;
        std::u32string text;
    };

    explicit WordFilter(const String& filterName);
    ~WordFilter();
    const String& FilterName() const { return _filterName; }
    /// Adds the patterns of a list. One that is no regular expression ends it, and the log says where.
    void Import(std::string_view text);
    /// Letters of matches become `fillChar`, blanks stay: each letter keeps its place. Stops behind the pattern that reaches the limit.
    MatchReplaceResult MatchReplace(const std::u32string& text, int32_t maxNumMatches, char32_t fillChar) const;
    bool IsMatch(const std::u32string& text) const { return MatchReplace(text, 1, U'*').numMatches > 0; }

private:
    struct Pattern;
    void Apply(const Pattern& pattern, MatchReplaceResult& result, char32_t fillChar) const;
    String _filterName;
    std::vector<std::unique_ptr<Pattern>> _patterns;
};

}  // namespace game
