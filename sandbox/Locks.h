#pragma once

#include <string_view>

#include "engine/json/Json.h"

namespace game {

struct TeamSchema;

/// What the client keeps shut until a company has come far enough, the servers do, too: before any answer.
struct Locks {
    /// Refuses a request whose content isn't open yet.
    static void Demand(const TeamSchema& team, std::string_view path, const engine::Json& sent);
};

}  // namespace game
