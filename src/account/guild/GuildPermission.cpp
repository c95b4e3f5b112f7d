/*
 * Answers permission questions by turning teams into privilege classes; GuildApi then decides from
 * the command and both classes. The overloads that take no class look the target's up and hand it
 * on.
 */
#include "account/guild/GuildPermission.h"

#include "account/guild/GuildApi.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"

namespace game {

bool GuildPermission::HasPermission(const GuildSchema* guild, std::string_view command) {
    // The player's own class serves as the target too.
    return HasPermission(guild, command, GuildApi::GetMemberPrivilegeClass(guild, Team()._id.View()));
}
bool GuildPermission::HasPermission(const GuildSchema* guild, std::string_view command, GuildMemberPrivilegeClass target) {
    return GuildApi::HasCommandPermission(command, GuildApi::GetMemberPrivilegeClass(guild, Team()._id.View()), target);
}
bool GuildPermission::HasPermission(const GuildSchema* guild, std::string_view command, const String& targetTeamId) {
    return HasPermission(guild, command, GuildApi::GetMemberPrivilegeClass(guild, targetTeamId.View()));
}

}  // namespace game
