#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/String.h"
#include "engine/text/Format.h"

namespace engine {
template <class... Args>
class Event;
class GameObject;
}  // namespace engine

namespace game {

enum class SystemLanguageId : int32_t;

/// The game's words by key, in whatever case it is written. A missing key, and one without words, shows itself.
///
/// Where Korean is read, particles follow the word before them (KoreanUtil). LT looks at the words as they are stored; LTFormat after
/// the values were put in, so that a particle can follow a name.
class Localizer {
public:
    static SystemLanguageId CurLanguage();
    /// Colours by name ("[$ItemLevel]") and the address for letters to the region's support are filled in.
    static String LT(std::string_view key, bool replaceJosa = true);
    template <class... Values>
    static String LTFormat(std::string_view key, const Values&... values) {
        return LocalString(Format(LT(key, false), values...));
    }
    static String LTTransformKey(std::string_view key, const Func<String(const String&)>& transform);
    /// Words that were put together elsewhere.
    static String LocalString(const String& text, bool replaceJosa = true);
    static String ReplaceKoreanJosa(const String& text);
    /// The words as they are stored: colours and addresses stay names.
    static String Localize(std::string_view key);
    static String Localize(const GameObject* root, const GameObject& object) { return Localize(GetLocalKey(root, object)); }
    /// The key of a label that is named by its place below `root`, or in the scene: "ui.panel.title".
    static String GetLocalKey(const GameObject* root, const GameObject& object);
    static bool Contains(std::string_view key);

    /// "[$ItemLevel]" becomes the colour's "[RRGGBB]"; a name that no colour has becomes white.
    static String ResolveColors(std::string_view text);
    static String ColorHex(std::string_view name);

    /// Adds a table: a JSON list of {"key", "value"} or an object. Later ones replace earlier words. False when it can't be read.
    static bool AddTable(std::string_view json);
    static void Clear();
    /// Raised by both: whoever keeps what was made of texts compares it.
    static uint32_t Version();
    /// After a change of language: whatever shows words of its own shows them anew.
    static void RefreshAllLabels();
    /// Labels with words of their own are done: whoever shows words inside of others does so anew.
    static Event<>& LabelsRefreshed();
};

}  // namespace game
