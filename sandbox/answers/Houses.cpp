// Finding a house, founding one, moving in and out, and what its people are told of it.

#include <algorithm>

#include "account/guild/GuildApi.h"
#include "account/guild/GuildDeals.h"
#include "account/guild/GuildSyncUnit.h"
#include "account/progress/AchievementProgressUpdater.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "sandbox/HouseDoors.h"
#include "sandbox/HouseWar.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "sandbox/Progress.h"
#include "sandbox/PublicWords.h"
#include "sandbox/RankingPage.h"
#include "sandbox/RoadHouses.h"
#include "sandbox/ScoreBoard.h"
#include "server/requests/GuildRequests.h"
#include "server/requests/GuildSquareRequests.h"

namespace game {
namespace {

using enum GuildMemberPrivilegeClass;

/// The keys of the rules are those of texts, some of them errors.
void Demand(const char* whyNot) {
    // The prefix is cut off by moving the pointer past it: "Error_Guild_Full" is refused as
    // "Guild_Full". A key without the prefix is no error text, so the general refusal stands in
    // for it.
    constexpr std::string_view Error = "Error_";
    // The rules answer with a reason or with null, and null means that nothing stands in the way.
    if (!whyNot) return;
    throw Refusal(std::string_view(whyNot).starts_with(Error) ? whyNot + Error.size() : "Guild_Changed");
}

// For requests that make no sense without the house: it throws, so the result can be used at once.
// The searches by id and by name go to Houses directly, because finding nothing is an ordinary
// answer there.
Ptr<HouseState> Find(const Caller& caller, const String& guildId) {
    const Ptr<HouseState> house = caller.Houses().Find(guildId);
    if (!house) throw Refusal("Guild_Changed");
    return house;
}

// Returns the place and writes the score through the last parameter. Both are 0 for a house
// without a row, so score is set in either case.
int32_t PlaceOf(const List<Ptr<RankDataSchema>>& rows, const String& guildId, int32_t& score) {
    const auto row = FindRecord(rows, &RankDataSchema::m, guildId);
    score = row ? int32_t(row->s) : 0;
    return row ? row->cachedRank : 0;
}

// ---- looking ----

const Answers<GameRequest::GetRecommendedGuilds> getRecommended([](Caller& caller, const auto&, auto& answer) {
    List<Ptr<HouseState>> all = caller.Houses().All();
    // ToJoin gives the reason against joining, so a house fits when there is none.
    const auto fits = [&](const Ptr<HouseState>& house) { return !GuildApi::ToJoin(caller.Team(), *house->guild, caller.Now()); };
    const size_t turn = size_t(caller.Now() / 10'000);  // others each time
    // Moves the start of the list on by one house with each step of 10'000. At 70'000 with three
    // houses, 7 % 3 = 1 puts the second one first. The lower bound of 1 keeps an empty list from
    // dividing by zero.
    std::ranges::rotate(all, all.begin() + int64_t(turn % std::max<size_t>(all.size(), 1)));
    // Has to follow the rotation: the houses he could join come to the front, and within both
    // groups the rotated order is kept.
    std::ranges::stable_partition(all, fits);
    const size_t most = size_t(GuildRows().maxRecommendGuildNum);
    // Closed houses are passed over without using up a place. Houses he can't join yet fill
    // whatever room the fitting ones leave.
    for (size_t i = 0; i < all.size() && answer.guilds.size() < most; ++i)
        if (all[i]->guild->openType != int32_t(GuildOpenType::Closed)) answer.guilds.push_back(all[i]->Card(caller.Team()._id));
});

const Answers<GameRequest::GetInvitedGuilds> getInvited([](Caller& caller, const auto&, auto& answer) {
    RoadHouses::Invite(caller);
    auto& invitations = caller.Team().guildInv;
    // Invitations from houses that are gone are struck from the team's own list. The loop below
    // relies on it, as it uses each house found without checking.
    std::erase_if(invitations, [&](const auto& invitation) { return !caller.Houses().Find(invitation->guildId); });
    for (const auto& invitation : invitations) answer.guilds.push_back(caller.Houses().Find(invitation->guildId)->Card(caller.Team()._id));
});

const Answers<GameRequest::FindGuildById> findById([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<HouseState> house = caller.Houses().Find(sent.guildId);
    // An unknown id is no error here; the answer just stays without a house.
    if (!house) return;
    answer.guild = house->Card(caller.Team()._id);
    answer.guildSquares = house->squares;
    answer.rank = PlaceOf(caller.Houses().Ranking(caller.Now()), sent.guildId, answer.score);
});
const Answers<GameRequest::FindGuildByName> findByName([](Caller& caller, const auto& sent, auto& answer) {
    constexpr int32_t OnTheStreet = 3;  // whoever stands there needs no more than a part of the name
    // The whole name is tried first, so an exact match wins over a house that merely contains the
    // words.
    Ptr<HouseState> house = caller.Houses().FindNamed(sent.name.View());
    if (!house && sent.type == OnTheStreet) house = caller.Houses().FindNamedLike(sent.name.View());
    if (!house) return;
    answer.guild = house->Card(caller.Team()._id);
    answer.guildSquares = house->squares;
});

const Answers<GameRequest::GetGuildElemTeams> getTeams([](Caller& caller, const auto& sent, auto& answer) {
    for (const String& id : sent.teamIds) Neighbours::Show(caller, answer, id);
});
const Answers<GameRequest::GetGuildMemberList> getMembers([](Caller& caller, const auto& sent, auto& answer) {
    for (const auto& member : Find(caller, sent.guildId)->guild->members) Neighbours::Show(caller, answer, member->teamId);
});
const Answers<GameRequest::GetGuildMemberRanking> getMemberRanking([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<HouseState> house = Find(caller, sent.guildId);
    for (const auto& member : house->guild->members) {
        // The rows stand in the order of the member list; they aren't sorted by score here.
        answer.ranks.push_back(ScoreBoard::Row(member->teamId, house->EarnedBy(*member, caller.Now())));
        Neighbours::Show(caller, answer, member->teamId);
    }
});

const Answers<GameRequest::GetGuildRankingPaged> getRanking([](Caller& caller, const auto& sent, auto& answer) {
    const List<Ptr<RankDataSchema>> rows = caller.Houses().Ranking(caller.Now());
    const RankingPage page(rows, caller.Team().guildId, sent.isTop, sent.page, answer);
    // The m of a row is the id of a house. The result is used unchecked, so the ranking must name
    // only houses that can still be found.
    for (size_t i = page.begin; i < page.end; ++i) answer.guilds.push_back(caller.Houses().Find(rows[i]->m)->Card());
});

const Answers<GameRequest::GetGuildRewardRanking> getRewardRanking([](Caller& caller, const auto& sent, auto& answer) {
    const auto rows = HouseWar(caller).Ranking();  // the war alone pays for a house's place
    // Needed only because PlaceOf writes a score; this answer has no use for it.
    int32_t score = 0;
    answer.myGuildRank = PlaceOf(rows, sent.guildId, score);
    answer.totalGuildRank = int32_t(rows.size());
});

// ---- founding ----

const Answers<GameRequest::CheckGuildName> checkName([](Caller& caller, const auto& sent, auto&) { DemandFreeName(caller, sent.name); });

const Answers<GameRequest::CreateGuild> create([](Caller& caller, const auto& sent, auto& answer) {
    TeamSchema& team = caller.Team();
    if (team.guild) throw Refusal("Guild_Changed");
    Demand(GuildApi::ToFound(team, caller.Now()));
    DemandFreeName(caller, sent.name);
    // The range check relies on Open being the lowest and Closed the highest of the open types.
    // Each joining requirement has to be at least 1, while a description may be empty.
    const bool isPossible = GuildApi::IsDefaultGuildMark(sent.mark) && sent.openType >= int32_t(GuildOpenType::Open) &&
                            sent.openType <= int32_t(GuildOpenType::Closed) && sent.joinReqTeamLv >= 1 && sent.joinReqActorGrade >= 1 &&
                            sent.joinReqActorGradeCnt >= 1 && PublicWords::Are(sent.desc, 0, GuildApi::GetMaxDescLength());
    if (!isPossible) throw Refusal("BadRequest");
    // The price is settled only after the checks above, so a founding they refuse costs nothing.
    Agree(caller, answer, GuildDeals::Found());

    const auto house = std::make_shared<HouseState>();
    // Both names point to one and the same guild, so what is filled in below is at once part of
    // the house.
    const auto guild = house->guild = std::make_shared<GuildSchema>();
    guild->_id = Global::CreateObjectId();
    guild->name = sent.name;
    guild->desc = sent.desc;
    guild->mark = sent.mark;
    guild->square = GuildApi::GetInitialGuildSquare();
    guild->openType = sent.openType;
    guild->joinReqTeamLv = sent.joinReqTeamLv;
    guild->joinReqActorGrade = sent.joinReqActorGrade;
    guild->joinReqActorGradeCnt = sent.joinReqActorGradeCnt;
    guild->creatorId = guild->masterId = team._id;
    // The house is entered among the others before its founder moves in, and he does so by the
    // same MoveIn as anybody who joins later.
    caller.Houses().Add(house);
    MoveIn(caller, *guild, team._id);
    answer.guild = guild;
});

// ---- moving in and out ----

const Answers<GameRequest::RequestGuildJoin> join([](Caller& caller, const auto& sent, auto& answer) {
    TeamSchema& team = caller.Team();
    const Ptr<HouseState> house = Find(caller, sent.guildId);
    // Whoever has a house already must leave it first. The permission is asked for with the rank
    // of someone without a house.
    if (team.guild || !GuildApi::HasCommandPermission("RequestGuildJoin", Unguileded, Unguileded)) throw Refusal("Guild_NoPermission");
    Demand(GuildApi::ToJoin(team, *house->guild, caller.Now()));
    // The waiting time before a return to this particular house is asked separately, as it has a
    // refusal of its own.
    if (GuildApi::GetGuildRejoinTargetGuildRemainCooldown(house->guild.get(), team._id.View(), caller.Now()) > 0)
        throw Refusal("Guild_PenaltyDelayRejoinNormal");
    // An open house or an invitation makes him a member at once; otherwise he only becomes an
    // applicant.
    answer.isMember = house->guild->openType == int32_t(GuildOpenType::Open) || GuildApi::HasInvitation(&team, sent.guildId.View());
    if (!answer.isMember) {
        // An application is noted on both sides, in the house's list and on the team. Both have to
        // be kept in step: cancelling checks the team's note, and dissolving a house goes through
        // its list.
        GuildApi::AddApplicantLocal(*house->guild, team._id, caller.Now());
        team.guildApplId = sent.guildId;
        return;
    }
    MoveIn(caller, *house->guild, caller.Team()._id);
    answer.joinedGuild = house->guild;
});
const Answers<GameRequest::CancelGuildJoin> cancel([](Caller& caller, const auto& sent, auto&) {
    // Only the house he is applying to at present can be named, so a late request about an earlier
    // one changes nothing.
    if (caller.Team().guildApplId != sent.guildId) throw Refusal("Guild_Changed");
    LeaveDoors(caller, caller.Team());
});

const Answers<GameRequest::AcceptGuildInvitation> accept([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<HouseState> house = Find(caller, sent.guildId);
    // The invitation is asked for first, because this way in doesn't look at whether the house is
    // open.
    if (caller.Team().guild || !GuildApi::HasInvitation(&caller.Team(), sent.guildId.View())) throw Refusal("Guild_Changed");
    Demand(GuildApi::ToAcceptInvitation(caller.Team(), *house->guild, caller.Now()));
    MoveIn(caller, *house->guild, caller.Team()._id);
    answer.joinedGuild = house->guild;
});
const Answers<GameRequest::RejectGuildInvitation> reject([](Caller& caller, const auto& sent, auto&) {
    // The house itself isn't looked up, so an invitation can be turned down even if its sender no
    // longer exists.
    GuildApi::RemoveInvitationLocal(caller.Team(), sent.guildId);
});

const Answers<GameRequest::LeaveGuild> leave([](Caller& caller, const auto& sent, auto&) {
    GuildSchema& guild = HouseToChange(caller, sent.guildId, "LeaveGuild", Member);
    MoveOut(caller, guild, caller.Team()._id, false);
});
const Answers<GameRequest::RemoveGuild> dissolve([](Caller& caller, const auto& sent, auto&) {
    GuildSchema& guild = HouseToChange(caller, sent.guildId, "RemoveGuild");
    // Members and applicants are copied first, because moving out changes the guild's own list
    // while the loop is still walking.
    const auto members = guild.members;
    const auto applicants = guild.appls;
    // Clears the note each applicant carries, or he would go on applying to a house that is gone.
    for (const auto& applicant : applicants) ChangeTeam(caller, applicant->teamId, [](TeamSchema& team) { team.guildApplId = nullptr; });
    for (const auto& member : members) MoveOut(caller, guild, member->teamId, false);
    // Set last, once everybody is out. The guild is marked as deleted here, not taken out of the
    // list.
    guild.deletedAt = caller.Now();
});

// ---- keeping up ----

const Answers<GameRequest::SyncGuild> sync([](Caller& caller, const auto& sent, auto& answer) {
    // Comes before anything is read, so that what it changes is already part of this answer.
    RoadHouses::Live(caller);
    const TeamSchema& team = caller.Team();
    // The number sent is a set of flags, one for each part wanted, and several may be asked for at
    // once.
    const auto units = GuildSyncUnit(sent.units);
    answer.guildId = team.guild ? team.guildId : String(Empty);
    answer.units = sent.units;
    if (Contains(units, GuildSyncUnit::Team)) {
        // A fresh record with nothing but the fields about houses. It is filled before the return
        // below, since a team without a house needs to hear of its application and invitations,
        // too.
        answer.team = std::make_shared<TeamSchema>();
        answer.team->_id = team._id;
        answer.team->guildId = team.guildId;
        answer.team->guildApplId = team.guildApplId;
        answer.team->guildInv = team.guildInv;
        answer.team->guildJoinAllowTime = team.guildJoinAllowTime;
    }
    if (!team.guild) return;
    const HouseState& home = caller.Home();
    answer.guild = std::make_shared<GuildSchema>();
    answer.guild->_id = team.guildId;
    CopyGuildUnits(units, *team.guild, *answer.guild);
    // If both flags are set, the full list wins and the current square isn't sent separately.
    if (Contains(units, GuildSyncUnit::SquareSchema)) answer.guildSquares = team.guildSquares;
    else if (Contains(units, GuildSyncUnit::CurrSquareSchema))
        if (const auto current = GuildApi::FindGuildSquare(team.guildSquares, team.guild->square)) answer.guildSquares = {current};
    if (Contains(units, GuildSyncUnit::GuildShop)) answer.guildShops = team.guildShops;
    if (Contains(units, GuildSyncUnit::GuildMail)) answer.newGuildMails = team.guildMails;
    if (Contains(units, GuildSyncUnit::GuildRank))
        answer.guildRank = PlaceOf(caller.Houses().Ranking(caller.Now()), team.guildId, answer.guildScore);
    if (Contains(units, GuildSyncUnit::LastSeasonGuildWarRank)) {
        // Built only for what its constructor does and dropped at once, so it must stay ahead of
        // the read below. The braces matter: with round brackets this line would declare a new
        // variable named caller.
        HouseWar{caller};
        answer.lastSeasonGuildWarRank = home.war.lastSeasonRank;
    }
    if (Contains(units, GuildSyncUnit::Achievement)) {
        answer.guildMemberWeeklyAchievementScore = int32_t(caller.Houses().EarnedBy(team._id, caller.Now()));
        // Whoever hears it counts it, too, and asks for what it brings.
        Count(caller,
              {AchievementProgressUpdater::CreateGuildMemberWeeklyAchievementScoreAmount(answer.guildMemberWeeklyAchievementScore)});
    }
});

}  // namespace
}  // namespace game
