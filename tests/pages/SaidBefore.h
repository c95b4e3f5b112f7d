#pragma once

#include <map>
#include <string>
#include <vector>

namespace game {

/// What is written down of each page, by its name.
using Pages = std::map<std::string, std::vector<std::string>>;

struct SaidBefore {
    /// What has changed between two such files, each change once, with all pages on which it is seen, and how it is accepted. "": nothing.
    static std::string Compare(const std::string& kept, const std::string& made);
};

}  // namespace game
