/*
 * Moves teams into and out of houses and guards who may change one. MoveIn and MoveOut change the
 * house's own lists first and then the team through ChangeTeam, so that both sides agree. The
 * Demand and HouseToChange functions throw a Refusal before anything has been touched.
 */
#include "sandbox/HouseDoors.h"

#include "data/BalanceManager.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "sandbox/HouseWar.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "sandbox/PublicWords.h"

namespace game {

void ChangeTeam(Caller& caller, const String& teamId, const Func<void(TeamSchema&)>& change) {
    // The caller's own team is at hand and is changed directly, others go through the accounts.
    // For neighbours nothing is called, so the change must not hold anything the house itself
    // needs.
    if (teamId == caller.Team()._id) change(caller.Team());
    else if (!Neighbours::Find(teamId)) caller.Change(teamId, change);
}

void LeaveDoors(const Caller& caller, TeamSchema& team) {
    // The application is noted in the house and in the team. An invalid id or a house that is gone
    // leaves only the team's side to clear.
    if (const Ptr<HouseState> house = GuildApi::IsValidObjectId(team.guildApplId.View()) ? caller.Houses().Find(team.guildApplId) : nullptr)
        GuildApi::RemoveApplicantLocal(*house->guild, team._id);
    team.guildApplId = nullptr;
}

void MoveIn(Caller& caller, GuildSchema& guild, const String& teamId) {
    GuildApi::RemoveApplicantLocal(guild, teamId);
    if (Neighbours::Find(teamId))  // those without a player knock at many doors
        for (const Ptr<HouseState>& other : caller.Houses().All()) GuildApi::RemoveApplicantLocal(*other->guild, teamId);
    GuildApi::AddMemberLocal(guild, teamId, caller.Now());
    // Who is a member again no longer counts as a leaver, so the wait noted for this house goes
    // too.
    RemoveRecord(guild.leavers, &GuildLeaverSchema::teamId, teamId);
    ChangeTeam(caller, teamId, [&](TeamSchema& team) {
        LeaveDoors(caller, team);
        team.guildInv = nullptr;
        caller.Houses().Move(team, guild._id);
    });
}

/// He may be away while others decide it.
static Ptr<MailSchema> LetterOf(const GuildSchema& guild, bool isPutOut, int64_t now) {
    const auto letter = std::make_shared<MailSchema>();
    letter->sender = guild.name;
    letter->title = isPutOut ? "$GuildPutOut" : "$GuildClosed";
    letter->expire = now + 7 * PlanSchemaUtil::OneDay;
    return letter;
}

void MoveOut(Caller& caller, GuildSchema& guild, const String& teamId, bool isPutOut) {
    const GuildRejoinBalanceData& rules = *GuildRows().rejoinGuildBalanceData;
    const HouseWar war(caller);
    const Ptr<HouseState> house = caller.Houses().Find(guild._id);
    // Paid while he is still a member; the next line takes him off the list.
    if (house && war.hours.season) war.PayWhatIsOwed(*house, war.hours, teamId);
    GuildApi::RemoveMemberLocal(guild, teamId);
    PutRecord(guild.leavers, &GuildLeaverSchema::teamId,
              std::make_shared<GuildLeaverSchema>(GuildLeaverSchema{
                  teamId, caller.Now(), isPutOut,
                  caller.Now() + (isPutOut ? rules.bannedMemberRejoinTargetGuildCooldown : rules.leavedMemberRejoinTargetGuildCooldown)}));
    ChangeTeam(caller, teamId, [&](TeamSchema& team) {
        // A second wait beside the one in the leavers' list: that one is for this house, this one
        // for houses in general. Both are longer or shorter by whether he was put out.
        team.guildJoinAllowTime =
            caller.Now() + (isPutOut ? rules.bannedMemberRejoinNormalGuildCooldown : rules.leavedMemberRejoinNormalGuildCooldown);
        caller.Houses().Move(team, nullptr);
        // Who leaves by himself needs no letter about it.
        if (teamId != caller.Team()._id) PutIntoBox(team, LetterOf(guild, isPutOut, caller.Now()));
    });
}

void DemandFreeName(const Caller& caller, const String& name) {
    const PublicWords::Name verdict = PublicWords::JudgeForHouse(caller, name);
    if (verdict == PublicWords::Name::Invalid) throw Refusal("Team_NameNotPossible");
    if (verdict == PublicWords::Name::Taken) throw Refusal("Guild_NameTaken");
}

GuildSchema& HouseToChange(const Caller& caller, const String& guildId, const char* command) {
    // Without another member as target, the caller's own rank stands in for it.
    return HouseToChange(caller, guildId, command, GuildApi::GetMemberPrivilegeClass(caller.Team().guild.get(), caller.Team()._id.View()));
}
GuildSchema& HouseToChange(const Caller& caller, const String& guildId, const char* command, GuildMemberPrivilegeClass target) {
    GuildSchema& guild = *caller.Home().guild;
    // Membership is checked before rank, so an outsider hears that he isn't a member.
    if (guild._id != guildId) throw Refusal("Guild_NotMember");
    if (!GuildApi::HasCommandPermission(command, GuildApi::GetMemberPrivilegeClass(&guild, caller.Team()._id.View()), target))
        throw Refusal("Guild_NoPermission");
    return guild;
}

}  // namespace game
