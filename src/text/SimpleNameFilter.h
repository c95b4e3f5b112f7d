#pragma once

#include "core/Game.h"
#include "engine/base/List.h"

namespace game {

/// Finds names by words that they hold and words that they don't: `dark "old+road" !rusty`. A plus stands for a space; what is in
/// quotes may hold more of them.
class SimpleNameFilter {
public:
    explicit SimpleNameFilter(const String& expression, bool ignoreCase = true);
    bool IsMatch(const String& name) const;

private:
    String rawFilterText;
    List<String> incTexts = Empty, excTexts = Empty;
    bool _ignoreCase;
};

}  // namespace game
