#pragma once

#include "core/Game.h"
#include "engine/base/String.h"
#include "engine/json/Json.h"

namespace game {

/// Words that the region doesn't want to read in chat, and those that look like them and may stay. One pattern a line.
struct WordLists {
    /// Those that are built in, until the content network has brought its own.
    static void Fetch();
    /// A list as it is built in, a line for each pattern, becomes what `Fetch` reads.
    static String Joined(const Json& lines);
    static constexpr const char *BannedFile = "BannedWords.bytes", *AllowedFile = "WhiteWords.bytes", *BuiltIn = "table/WordLists.json";

    static inline String banned = Empty, allowed = Empty;
};

}  // namespace game
