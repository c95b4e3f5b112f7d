#pragma once

#include <string>

namespace game {

struct SaidBefore {
    /// What is told now stands in that file, too. If not, each change is named once, with all pages on which it is seen, and how it is
    /// accepted.
    static void Expect(const std::string& kept, const std::string& now);
};

}  // namespace game
