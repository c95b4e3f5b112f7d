#pragma once

#include "account/guild/GuildApi.h"
#include "sandbox/Sandbox.h"

namespace game {

// Who lives where, as several answers change it.

/// A team by its id, the caller's own too; those without a player keep no record of their house.
void ChangeTeam(Caller& caller, const String& teamId, const Func<void(TeamSchema&)>& change);
/// It waits at no door any more.
void LeaveDoors(const Caller& caller, TeamSchema& team);
/// Whatever it has asked for or was asked is settled.
void MoveIn(Caller& caller, GuildSchema& guild, const String& teamId);
/// Also from a house that is being given up.
void MoveOut(Caller& caller, GuildSchema& guild, const String& teamId, bool isPutOut);

void DemandFreeName(const Caller& caller, const String& name);

/// The caller's own house, if he may do that there to somebody of that class; without one: to somebody of his own.
GuildSchema& HouseToChange(const Caller& caller, const String& guildId, const char* command);
GuildSchema& HouseToChange(const Caller& caller, const String& guildId, const char* command, GuildMemberPrivilegeClass target);

}  // namespace game
