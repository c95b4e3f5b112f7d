#pragma once

#include "engine/base/List.h"
#include "text/Localizer.h"

namespace game {

/// The words of a key, or others where the texts have none.
inline String LTOr(const String& key, const String& otherwise) { return Localizer::Contains(key) ? Localizer::LT(key) : otherwise; }

/// The words of a key that holds a number or a name: "GuildMarkName_{0}".
template <class... Values>
String LTOf(std::string_view keyFormat, const Values&... values) {
    return Localizer::LT(Format(keyFormat, values...));
}

inline String Joined(const List<String>& parts, std::string_view between) {
    std::string text;
    for (const String& part : parts) {
        if (&part != &parts.front()) text += between;
        text += part;
    }
    return text;
}

}  // namespace game
