#pragma once

#include <string>

#include "core/Game.h"
#include "core/SystemLanguageUtil.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"
#include "text/Localizer.h"

namespace game {

/// Brings the texts of the player's language to the Localizer.
class StringResourceManager {
public:
    /// As the player has chosen it, else the device's own where the game speaks it.
    static SystemLanguageId Language();
    /// Kept on this device. Texts follow with the next Reload.
    static void SetLanguage(SystemLanguageId language);
    /// Those that the game speaks and has words in.
    static List<SystemLanguageId> Languages();
    /// Words of another language, for somebody who thinks of choosing it. The next Reload brings back the player's own.
    static void Preview(SystemLanguageId language);

    static bool IsLoaded();
    /// Nothing to do when the current language's tables are loaded already.
    static void Reload();
    /// New content may have brought other words.
    static void ClearAndReload();

    static bool HasKey(std::string_view key) { return Localizer::Contains(key); }
    /// The words as they are stored; empty for a missing key.
    static String GetLocalizedText(std::string_view key) { return HasKey(key) ? Localizer::Localize(key) : String(Empty); }
    /// The order of keys in lists: part by part, numbers by their value. -1, 0 or 1. The start of a longer key equals it, so this is for
    /// engine::Sort, which bears that.
    static int CompareKeys(std::string_view a, std::string_view b);

    /// Gives the tables of a language, by its code. Later ones replace earlier words. Set by whoever has them.
    static inline Func<List<std::string>(const String& languageCode)> readTables;
    /// Whether there are words in a language at all, by its code; without it there are in each.
    static inline Func<bool(const String& languageCode)> hasTables;

private:
    static void Load(SystemLanguageId language);
};

}  // namespace game
