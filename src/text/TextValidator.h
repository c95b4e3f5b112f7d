#pragma once

#include <optional>

#include "core/Singleton.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"

namespace game {

/// Whether the fonts can draw what a player has typed, and whether a name keeps to the characters of names. How long a text may be and
/// which words it may hold is for those to say who ask for it.
class TextValidator : public Component, public Singleton<TextValidator> {
    COMPONENT(TextValidator, Component)
public:
    static constexpr const char* ObjectName = "~TextValidator";
    /// Characters by number, sorted. An empty table isn't applied.
    using Characters = List<int32_t>;

    /// Reads the tables again.
    void Init();
    const Characters& FontValidChars() const { return fontValidChars; }

    /// `extra` passes untested: a notice of several lines may hold their breaks, which are no characters otherwise.
    bool IsValidString(const String& text, const Characters& extra = nullptr) const;
    bool IsValidName(const String& text) const;
    /// In 16-bit units; -1 when all are valid. White space needs no place in the whitelist, and what is below 32 is never valid.
    static int32_t GetInvalidGlyphCharIndex(const String& text, const Characters& whitelist, const Characters& blacklist,
                                            const Characters& extra);

    /// A file that lists the characters themselves, in any order. Null when there is none. Without a byte-order mark it is taken for
    /// UTF-16, little end first; only such files can leave their white space out.
    static Characters LoadValidChars(const String& path, bool includeWhitespace);
    /// Gives such a file's bytes. Set by whoever has them.
    static inline Func<std::optional<std::string>(const String& path)> readTable;

protected:
    void OnCreate() override { Init(); }

private:
    Characters fontValidChars, fontInvalidChars, nameValidChars;
};

}  // namespace game
