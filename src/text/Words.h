#pragma once

#include "engine/base/List.h"
#include "text/Localizer.h"

namespace game {

/// The words of a key, or others where the texts have none.
inline String LTOr(const String& key, const String& otherwise) { return Localizer::Contains(key) ? Localizer::LT(key) : otherwise; }

inline String Joined(const List<String>& parts, std::string_view between) {
    std::string text;
    for (const String& part : parts) {
        if (&part != &parts.front()) text += between;
        text += part;
    }
    return text;
}

}  // namespace game
