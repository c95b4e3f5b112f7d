#pragma once

#include "core/Game.h"
#include "engine/base/Dict.h"
#include "engine/base/String.h"

namespace game {

enum class SystemLanguageId : int32_t;

/// The game's words by key, in whatever case it is written. A missing key shows itself.
class Localizer {
public:
    static SystemLanguageId CurLanguage();
    static String LT(std::string_view key);
    static bool Has(std::string_view key);
    /// Adds a table: a JSON list of {"key", "value"} or an object. Later ones replace earlier words. False when it can't be read.
    static bool AddTable(std::string_view json);
    static void Clear();
    /// After a change of language: whatever shows words of its own shows them anew.
    static void RefreshAllLabels();
};

}  // namespace game
