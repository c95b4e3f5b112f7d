#pragma once

#include <string_view>

#include "data/GuildRecords.h"

namespace game {

/// What the player may do in a house, by the keys that he holds there.
struct GuildPermission {
    /// May he do that to somebody of that class? Without one: to people like him, or the house itself.
    static bool HasPermission(const GuildSchema* guild, std::string_view command);
    static bool HasPermission(const GuildSchema* guild, std::string_view command, GuildMemberPrivilegeClass targetPrivilegeClass);
    static bool HasPermission(const GuildSchema* guild, std::string_view command, const String& targetTeamId);
};

}  // namespace game
