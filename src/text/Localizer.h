#pragma once

#include "core/Game.h"
#include "engine/base/Dict.h"
#include "engine/base/String.h"

namespace game {

/// The game's words by key. A missing key shows itself.
class Localizer {
public:
    static String LT(std::string_view key);
    static bool Has(std::string_view key);
    /// Adds a table: a JSON list of {"key", "value"} or an object. Later ones replace earlier words. False when it can't be read.
    static bool AddTable(std::string_view json);
    static void Clear();
};

}  // namespace game
