#pragma once

#include "engine/base/Func.h"
#include "engine/json/Json.h"

namespace engine {

/// Hears an object of JSON member by member, and long lists entry by entry: nothing of it stays in memory.
struct JsonEntries {
    /// Whether the list under that name comes in pieces.
    Func<bool(std::string_view name)> comesApart;
    Func<void(const Json& entry)> entry;    // of the list that was asked about last
    Func<void(const Json& member)> member;  // any other one, as a whole, with its name

    /// False when the text is no JSON or no object; whoever listens may have heard a part of it.
    bool Read(std::string_view text, String* error = nullptr) const;
};

}  // namespace engine
