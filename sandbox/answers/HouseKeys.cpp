// What those with keys change: who lives in a house, and how it looks. Every right is asked again here.

#include <algorithm>

#include "account/guild/GuildApi.h"
#include "account/guild/GuildDeals.h"
#include "data/BalanceManager.h"
#include "data/RecordLists.h"
#include "sandbox/HouseDoors.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "sandbox/PublicWords.h"
#include "server/requests/GuildRequests.h"
#include "server/requests/GuildSquareRequests.h"

namespace game {
namespace {

using enum GuildMemberPrivilegeClass;

/// Somebody else was quicker.
void Demand(bool isStillSo) {
    if (!isStillSo) throw Refusal("Guild_Changed");
}

// ---- at the door ----

GuildSchema& HouseOfApplicant(const Caller& caller, const auto& sent, const char* command) {
    // The applicant doesn't live here yet, so the class passed for them is Unguileded. The
    // caller's right is asked before the list of applicants is looked at.
    GuildSchema& guild = HouseToChange(caller, sent.guildId, command, Unguileded);
    // Another member with keys may have answered the applicant in the meantime. Then there is
    // nothing left to accept or reject.
    Demand(GuildApi::HasApplicant(&guild, sent.targetTeamId.View()));
    return guild;
}
const Answers<GameRequest::AcceptGuildJoin> accept([](Caller& caller, const auto& sent, auto&) {
    GuildSchema& guild = HouseOfApplicant(caller, sent, "AcceptGuildJoin");
    // Asked only when accepting: a full house can still turn applicants away.
    if (GuildApi::IsFull(guild)) throw Refusal("Guild_FullMember");
    MoveIn(caller, guild, sent.targetTeamId);
});
const Answers<GameRequest::RejectGuildJoin> reject([](Caller& caller, const auto& sent, auto&) {
    // An application is noted in two places, with the house and with the team that applied. Both
    // have to be cleared, or the team would go on pointing to a house that no longer knows of it.
    GuildApi::RemoveApplicantLocal(HouseOfApplicant(caller, sent, "RejectGuildJoin"), sent.targetTeamId);
    ChangeTeam(caller, sent.targetTeamId, [](TeamSchema& team) { team.guildApplId = nullptr; });
});
/// Companies without a player come at once, if they live nowhere.
const Answers<GameRequest::SendGuildInvitation> invite([](Caller& caller, const auto& sent, auto&) {
    GuildSchema& guild = HouseToChange(caller, sent.guildId, "SendGuildInvitation", Unguileded);
    if (GuildApi::IsFull(guild)) throw Refusal("Guild_FullMember");
    // Whoever has already applied needs no invitation, they only have to be accepted. The refusal
    // has a name of its own, so the client can tell this from the other cases.
    if (GuildApi::HasApplicant(&guild, sent.targetTeamId.View())) throw Refusal("Guild_IsAtTheDoor");
    // Nobody would answer an invitation for such a company, so it moves in right away. The return
    // ends the answer here, and nothing is written to a player's team.
    if (Neighbours::Find(sent.targetTeamId)) {
        if (caller.Houses().HomeOf(sent.targetTeamId)) throw Refusal("Guild_HasHouse");
        return MoveIn(caller, guild, sent.targetTeamId);
    }
    // The invitation is kept with the invited team, so the questions are asked on the very record
    // that is about to change. Each refusal throws before anything is added.
    ChangeTeam(caller, sent.targetTeamId, [&](TeamSchema& team) {
        if (team.guild) throw Refusal("Guild_HasHouse");
        if (GuildApi::HasInvitation(&team, guild._id.View())) throw Refusal("Guild_IsInvited");
        // The limit counts the invitations a team has from all houses. With a maximum of 20, a
        // team holding 19 can get one more and a team holding 20 can't.
        if (GuildApi::GetCurInvitationNum(&team) >= GuildApi::GetMaxInvitationNum()) throw Refusal("Guild_ManyAskThem");
        GuildApi::AddInvitationLocal(team, guild._id, caller.Now());
    });
});

// ---- its people ----

GuildSchema& HouseOfMember(const Caller& caller, const auto& sent, const char* command) {
    // The target's class is passed on to HouseToChange, because the right to act depends on whom
    // it is done to as well as on the caller.
    const GuildMemberPrivilegeClass target = GuildApi::GetMemberPrivilegeClass(caller.Team().guild.get(), sent.targetTeamId.View());
    // Somebody who no longer lives in the house is refused as changed. A caller without a house
    // passes this line on purpose, so that the refusal comes from HouseToChange and names the real
    // reason.
    Demand(target != Unguileded || !caller.Team().guild);
    return HouseToChange(caller, sent.guildId, command, target);
}
const Answers<GameRequest::RemoveGuildMember> putOut([](Caller& caller, const auto& sent, auto&) {
    MoveOut(caller, HouseOfMember(caller, sent, "RemoveGuildMember"), sent.targetTeamId, true);
});
const Answers<GameRequest::SetGuildMaster> handOver([](Caller& caller, const auto& sent, auto&) {
    // The house is fetched as an argument, so if HouseOfMember throws, the master stays who it
    // was.
    GuildApi::SetMasterLocal(HouseOfMember(caller, sent, "SetGuildMaster"), sent.targetTeamId);
});
const Answers<GameRequest::SetGuildViceMaster> lendKeys([](Caller& caller, const auto& sent, auto&) {
    GuildSchema& guild = HouseOfMember(caller, sent, "SetGuildViceMaster");
    // Giving keys and taking them back are one request and need the same right.
    if (sent.set) GuildApi::AddViceMasterLocal(guild, sent.targetTeamId);
    else GuildApi::RemoveViceMasterLocal(guild, sent.targetTeamId);
});
const Answers<GameRequest::SetGuildMemberPosition> setPosition([](Caller& caller, const auto& sent, auto&) {
    GuildSchema& guild = HouseOfMember(caller, sent, "SetGuildMemberPosition");
    // The position is checked before the limit for it is worked out.
    if (sent.position < 0 || sent.position > GuildApi::MAX_POSITION) throw Refusal("BadRequest");
    const int32_t most = GuildApi::CalcMaxMemberNumByPosition(sent.position, GuildApi::GetGuildLevel(guild.accumExp));
    // Position 0 has no limit. The last condition lets a member keep the place they already hold:
    // with room for 2 and both places taken, setting one of those two again passes, while a third
    // member is refused.
    Demand(sent.position == 0 || GuildApi::GetCurPositionCount(&guild, sent.position) < most ||
           GuildApi::GetPosition(&guild, sent.targetTeamId.View()) == sent.position);
    GuildApi::SetPositionLocal(guild, sent.targetTeamId, sent.position);
});

// ---- its words and rules ----

const Answers<GameRequest::SetGuildName> rename([](Caller& caller, const auto& sent, auto& answer) {
    GuildSchema& guild = HouseToChange(caller, sent.guildId, "SetGuildName");
    DemandFreeName(caller, sent.name);
    // With a cooldown of 500 and a last renaming at 1000, a try at 1499 is refused and one at 1500
    // passes. The name is checked earlier, so a bad name is reported first even during the
    // cooldown.
    if (caller.Now() - guild.renamedAt < GuildApi::GetRenameGuildCooldown()) throw Refusal("Guild_PenaltyDelayRenameGuild");
    // Unlike the other words and rules of the house, the name is changed through a deal and goes
    // through Agree.
    Agree(caller, answer, GuildDeals::Rename(guild, sent.name, caller.Now()));
});
const Answers<GameRequest::SetGuildDesc> describe([](Caller& caller, const auto& sent, auto&) {
    GuildSchema& guild = HouseToChange(caller, sent.guildId, "SetGuildDesc");
    // The lower bound is at least 1 even if the rules set it to 0, so a description can't be left
    // empty. A text equal to one of the default keys is refused too.
    if (!PublicWords::Are(sent.desc, std::max(1, GuildApi::GetMinDescLength()), GuildApi::GetMaxDescLength()) ||
        GuildRows().defaultGuildDescKeys.Contains(sent.desc))
        throw Refusal("Guild_InvalidNotice");
    guild.desc = sent.desc;
});
const Answers<GameRequest::SetGuildNotice> setNotice([](Caller& caller, const auto& sent, auto&) {
    GuildSchema& guild = HouseToChange(caller, sent.guildId, "SetGuildNotice");
    // The lower bound is taken as the rules give it, without the floor of 1 that the description
    // has.
    if (!PublicWords::Are(sent.notice, GuildApi::GetMinNoticeLength(), GuildApi::GetMaxNoticeLength(), true))
        throw Refusal("Guild_InvalidNotice");
    guild.notice = sent.notice;
});
const Answers<GameRequest::SetGuildOpenType> setDoor([](Caller& caller, const auto& sent, auto&) {
    GuildSchema& guild = HouseToChange(caller, sent.guildId, "SetGuildOpenType");
    // The check relies on Open being the lowest and Closed the highest value. A new type outside
    // that range would be refused until this line is changed.
    if (sent.openType < int32_t(GuildOpenType::Open) || sent.openType > int32_t(GuildOpenType::Closed)) throw Refusal("BadRequest");
    guild.openType = sent.openType;
});
const Answers<GameRequest::SetGuildJoinRequirements> setRequirements([](Caller& caller, const auto& sent, auto&) {
    GuildSchema& guild = HouseToChange(caller, sent.guildId, "SetGuildJoinRequirements");
    // All three are checked before the first is written, so the house never ends up with half of
    // the new requirements.
    if (sent.joinReqTeamLv < 1 || sent.joinReqActorGrade < 1 || sent.joinReqActorGradeCnt < 1) throw Refusal("BadRequest");
    guild.joinReqTeamLv = sent.joinReqTeamLv;
    guild.joinReqActorGrade = sent.joinReqActorGrade;
    guild.joinReqActorGradeCnt = sent.joinReqActorGradeCnt;
});

// ---- its sign and its yard ----

const Answers<GameRequest::SetGuildMark> setMark([](Caller& caller, const auto& sent, auto&) {
    GuildSchema& guild = HouseToChange(caller, sent.guildId, "SetGuildMark");
    // Having the mark isn't enough, as it is lent for a time. The server's clock decides whether
    // that time is over.
    Demand(GuildApi::HasGuildMark(&guild, sent.mark) &&
           !GuildApi::IsExpired(GuildApi::GetGuildMarkExpireTime(&guild, sent.mark), caller.Now()));
    guild.mark = sent.mark;
});
const Answers<GameRequest::SetGuildSquare> setSquare([](Caller& caller, const auto& sent, auto&) {
    GuildSchema& guild = HouseToChange(caller, sent.guildId, "SetGuildSquare");
    // The same two questions as for the mark: the square must belong to the house and its time
    // must not have run out.
    Demand(GuildApi::HasGuildSquare(&guild, sent.square) &&
           !GuildApi::IsExpired(GuildApi::GetGuildSquareExpireTime(&guild, sent.square), caller.Now()));
    guild.square = sent.square;
});

/// No place twice, and of each ornament no more than there are.
bool IsPossible(const GuildSchema& guild, const List<Ptr<GuildSquarePlaceSchema>>& places) {
    constexpr size_t MostPlaces = 100;
    // Every place is compared with all the others below, so the work grows with the square of
    // their number. At 100 places that is at most 10,000 comparisons for each of the two members.
    if (places.size() > MostPlaces) return false;
    for (const auto& place : places) {
        if (!place) return false;
        // Counts the places that share this value, the place itself included, so 1 means that it
        // is the only one. The test of other is needed because an empty entry may still follow
        // later in the list.
        const auto is = [&](auto member) {
            return std::ranges::count_if(places, [&](const auto& other) { return other && (*other).*member == (*place).*member; });
        };
        // An id may occur once, a type as often as the house has that ornament. Three of a type
        // with only two in store fail at the first of them.
        if (is(&GuildSquarePlaceSchema::id) > 1 || is(&GuildSquarePlaceSchema::type) > GuildApi::GetGuildOrnamentCnt(&guild, place->type))
            return false;
    }
    return true;
}
const Answers<GameRequest::SetGuildSquarePlaces> setPlaces([](Caller& caller, const auto& sent, auto&) {
    const GuildSchema& guild = HouseToChange(caller, sent.guildId, "SetGuildSquarePlaces");
    Demand(GuildApi::HasGuildSquare(&guild, sent.type) && IsPossible(guild, sent.places));
    // The layout goes into the caller's own guildSquares, filed under the house and the type of
    // square. The guild itself isn't changed, so a const reference is enough. The new list
    // replaces the old one whole.
    GuildApi::AddGuildSquare(guild._id, sent.type, caller.Team().guildSquares)->places = sent.places;
});

/// What is lent to the house stays a while longer.
template <GameResourceType Kind>
void Extend(Caller& caller, const auto& sent, auto& answer) {
    // All three kinds ask for the same right, that of the guild shop.
    GuildSchema& guild = HouseToChange(caller, sent.guildId, "GuildShop");
    if (!GuildDeals::LeaseOf(&guild, Kind, sent.type).CanExtend(caller.Now())) throw Refusal("Shop_NotOnSale");
    Agree(caller, answer, GuildDeals::Extend(guild, Kind, sent.type, caller.Now()));
    // The lease is looked up again after the deal, so the client gets the new end and not the one
    // from before.
    answer.expireTime = GuildDeals::LeaseOf(&guild, Kind, sent.type).expireTime;
}
const Answers<GameRequest::ExtendGuildSquareExpireTime> extendSquare([](Caller& caller, const auto& sent, auto& answer) {
    // Only the kind differs between these three handlers. It is a template argument, while the
    // types of request and answer follow from the call.
    Extend<GameResourceType::GuildSquare>(caller, sent, answer);
});
const Answers<GameRequest::ExtendGuildMarkExpireTime> extendMark([](Caller& caller, const auto& sent, auto& answer) {
    Extend<GameResourceType::GuildMark>(caller, sent, answer);
});
const Answers<GameRequest::ExtendGuildOrnamentExpireTime> extendOrnament([](Caller& caller, const auto& sent, auto& answer) {
    Extend<GameResourceType::GuildOrnament>(caller, sent, answer);
});

}  // namespace
}  // namespace game
