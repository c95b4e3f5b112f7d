#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace content {

/// One kind of part: the word for it, what else it understands, and its usual size. docs/layouts.md tells of each.
struct KindOfPart {
    const char *name, *words;
    double width = 0, height = 0;
    bool fillsWidth = false, fillsHeight = false;  // takes the room that others leave
};

const KindOfPart* FindKind(std::string_view name);
std::vector<std::string> KindNames();
bool IsFlowWord(std::string_view word);
bool Knows(const KindOfPart& kind, std::string_view word);
std::vector<std::string> WordsOfKind(const KindOfPart& kind);

/// ": did you mean ...?", or nothing when none is near.
std::string NearestOf(std::string_view word, const std::vector<std::string>& known);

}  // namespace content
