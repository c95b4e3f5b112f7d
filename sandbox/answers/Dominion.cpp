// The Ring of Lamps' league, and what duels leave behind.

#include "sandbox/answers/Dominion.h"

#include <algorithm>
#include <numeric>

#include "account/economy/RewardMaker.h"
#include "account/modes/DominionDeals.h"
#include "arena/net/ArenaExtensions.h"
#include "core/MersenneTwister.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/Sort.h"
#include "engine/record/RecordJson.h"
#include "engine/text/Format.h"
#include "sandbox/Calendar.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "sandbox/Sandbox.h"
#include "server/requests/DuelRequests.h"

namespace game {
namespace {

using Rank = GameRequest::GetDominionRankingList::RankInfo;
// Builds the league's ranking and settles what games and duels leave behind. Post writes a team's
// DominionSchema under this key, Ranking reads all posted ones back and sorts them in with the
// neighbours, and RankOf searches the result. A change to the caller's own record therefore
// reaches the ranking only through Post. The duel functions further down keep counts for today and
// in total, and use the same posting to remember the day of the last duel and the records of
// neighbours, who have no account.
constexpr const char* Standings = "lamps";  // by team: its DominionSchema

/// The companies of the road have lamps of every metal. Their points move a little each day.
Ptr<Rank> RankOfNeighbour(size_t index, const String& league, int64_t now) {
    const TeamSchema& team = *Neighbours::All()[index];
    // The seed depends only on the neighbour's index and the league's last character, so the usual
    // points are the same on every call. Index 0 in a league ending in the character 1 (code 49)
    // gives 1 + 4900 = 4901. The league must not be empty here, which Ranking makes sure of.
    MersenneTwister habit(int32_t(index) + 1 + 100 * league.View().back());
    const int32_t usual = habit.Next(0, 99);
    // Seeding with the day keeps points and streak steady until the day changes, however often the
    // list is asked for.
    MersenneTwister today(int32_t(DayOf(now)) * 31 + usual);
    const auto rank = std::make_shared<Rank>();
    rank->teamId = team._id;
    rank->teamName = team.name;
    // The sum can leave the range: a usual 95 with 8 more makes 103 and is cut to 99.
    rank->point = float(std::clamp(usual + today.Next(-9, 9), 0, 99));
    constexpr int32_t PointsOfAWin = 15;  // nobody has won more often than he has points for
    // With 40 points the limit is 40 / 15 = 2, so a drawn 3 becomes 2; a negative draw stays as it
    // is.
    rank->winningStreak = std::min(today.Next(-2, 4), int32_t(rank->point) / PointsOfAWin);
    return rank;
}

List<Ptr<Rank>> Ranking(const Caller& caller, const String& league) {
    List<Ptr<Rank>> ranking = Empty;
    if (league.empty()) return ranking;
    for (const auto& [teamId, word] : caller.GetAccounts().Posted(Standings)) {
        const auto own = FromJson<DominionSchema>(word.View());
        // The league is worked out from the posted tier, not taken from the posted leagueId.
        // Records that cannot be read are passed over.
        if (!own || DominionDeals::LeagueOf(own->tier) != league) continue;
        const auto rank = std::make_shared<Rank>();
        // The name is left empty for teams with an account; rankingList takes that as the sign to
        // send a card for them.
        rank->teamId = teamId;
        rank->point = float(own->lp);
        rank->winningStreak = own->winningStreak;
        rank->promotionSeries = own->promotionSeries;
        ranking.push_back(rank);
    }
    for (size_t i = 0; i < Neighbours::All().size(); ++i) ranking.push_back(RankOfNeighbour(i, league, caller.Now()));
    // Equal points are ordered by team id, so the order does not depend on how the list was
    // gathered. Such teams still get different ranks.
    Sort(ranking, [](const auto& a, const auto& b) { return a->point != b->point ? a->point > b->point : a->teamId < b->teamId; });
    for (size_t i = 0; i < ranking.size(); ++i) ranking[i]->rank = int32_t(i) + 1;
    return ranking;
}
// Builds the whole ranking anew and looks for the caller in it. The result is 0 for a team without
// a league or one whose standing has not been posted there.
int32_t RankOf(const Caller& caller) {
    for (const auto& rank : Ranking(caller, caller.Team().dominion->leagueId))
        if (rank->teamId == caller.Team()._id) return rank->rank;
    return 0;
}
void Post(const Caller& caller) {
    const DominionSchema& own = *caller.Team().dominion;
    // An unregistered team has no league id and must not turn up in the ranking, so nothing is
    // posted for it.
    if (!own.leagueId.empty()) caller.GetAccounts().Post(Standings, caller.Team()._id, ToJson(own));
}

/// Where the company stands.
template <class Answer>
const DominionSchema& TellStanding(const Caller& caller, Answer& answer) {
    const DominionSchema& own = *caller.Team().dominion;
    answer.mmr = own.mmr;
    answer.lp = own.lp;
    answer.leagueId = own.leagueId;
    answer.tier = own.tier;
    answer.rank = RankOf(caller);
    return own;
}

const Answers<GameRequest::EnterDominionView> enter([](Caller& caller, const auto&, auto& answer) {
    DominionSchema& league = *caller.Team().dominion;
    // An empty id means not registered. It has to stay empty, or merely opening the view would
    // enrol the team.
    if (!league.leagueId.empty()) league.leagueId = DominionDeals::LeagueOf(league.tier);
    const DominionSchema& own = TellStanding(caller, answer);
    answer.winningStreak = own.winningStreak;
    answer.promotionSeries = own.promotionSeries;
    answer.demotionSeries = own.demotionSeries;
    answer.recentGames = own.recentGames;
});
const Answers<GameRequest::RegisterDominionLeague> registerLeague([](Caller& caller, const auto&, auto&) {
    DominionSchema& own = *caller.Team().dominion;
    // Only a missing rating gets the default, so registering again does not wipe out one that was
    // earned.
    if (own.mmr <= 0) own.mmr = ArenaRows().dominionCommonData->defaultMmr;
    own.leagueId = DominionDeals::LeagueOf(own.tier);
    // The league id has to be set before this, because Post passes over a record without one.
    Post(caller);
});
const Answers<GameRequest::GetDominionLeagueInfo> leagueInfo([](Caller& caller, const auto&, auto& answer) {
    TellStanding(caller, answer);
});
const Answers<GameRequest::GetDominionRankingList> rankingList([](Caller& caller, const auto& sent, auto& answer) {
    // Only the caller's own league may be read. An unregistered caller who sends an empty id gets
    // past this and receives an empty list.
    if (sent.leagueId != caller.Team().dominion->leagueId) throw Refusal("Arena_NotPossible");
    answer.list = Ranking(caller, sent.leagueId);
    answer.teams = Empty;
    for (const auto& rank : answer.list)
        if (const Ptr<TeamSchema> team = rank->teamName.empty() ? Neighbours::Find(caller, rank->teamId) : nullptr)
            answer.teams.push_back(Neighbours::Card(*team));
});
const Answers<GameRequest::CheckDominionPenalty> penalty([](Caller& caller, const auto&, auto& answer) {
    answer.escapePenaltyTime = caller.Team().dominion->escapePenaltyTime;
});

// ---- after a game ----

/// Of those who were rated; borrowed heroes play as well as anybody new.
float RatingOf(const Arena_GameInfo& room, int32_t side) {
    const auto unrated = float(ArenaRows().dominionCommonData->defaultMmr);
    float sum = 0;
    int count = 0;
    for (const auto& entry : room.entries) {
        if (entry->teamFlag != side) continue;
        // If the default were 1000, a side rated 1200 and 0 would average (1200 + 1000) / 2 =
        // 1100.
        sum += entry->mmr > 0 ? float(entry->mmr) : unrated;
        ++count;
    }
    // A side without entries counts as unrated, which also avoids dividing by zero.
    return count > 0 ? sum / float(count) : unrated;
}

// Settles a game for the caller's team: standing first if the game was ranked, then rewards, then
// the heroes. answer.actors must be filled beforehand, as the heroes are taken from it. A caller
// who had no entry in the room gets the answer back untouched.
void EndAtTheRing(Caller& caller, const LiveResult& result, GameRequest::EndArenaBattle::ResponseData& answer) {
    TeamSchema& team = caller.Team();
    const Arena_GameEntryInfo* entry = ArenaExtensions::FindEntry(result.room.get(), team._id);
    if (!entry) return;
    DominionSchema& league = *team.dominion;
    if (result.room->type == GameType::DominionRank) {
        const int32_t other = entry->teamFlag == int32_t(TeamFlagType::Red) ? int32_t(TeamFlagType::Blue) : int32_t(TeamFlagType::Red);
        // The expectation comes from the average ratings of both sides, the caller's own side
        // first.
        DominionDeals::PlayRanked(league, result.state,
                                  DominionDeals::Expect(RatingOf(*result.room, entry->teamFlag), RatingOf(*result.room, other)));
        DominionDeals::CountGame(league, result.state);
        if (!league.leagueId.empty()) league.leagueId = DominionDeals::LeagueOf(league.tier);
        // Posted only after points, tier and league are settled, so that others do not read a
        // half-changed standing.
        Post(caller);
    }
    answer.lp = league.lp;
    answer.tier = league.tier;
    answer.promotionSeries = league.promotionSeries;
    answer.demotionSeries = league.demotionSeries;

    answer.rewards = Empty;
    answer.gotchaRewards = Empty;
    if (result.state == int32_t(Arena::GameResultState::Victory)) {
        MersenneTwister random(NewSeed());
        RewardMaker::MakeGameResourcesFromRewardGenDatas(ArenaRows().GetClearRewardGens(result.room->type, false, false, false, 0), nullptr,
                                                         random, answer.rewards);
    }
    List<String> heroes = Empty;
    for (const auto& hero : answer.actors) heroes.push_back(hero->_id);
    // Whoever was absent is settled with an empty list of heroes.
    Agree(caller, answer, DominionDeals::EndGame(team, result.isAbsent ? List<String>(Empty) : heroes));
    // Read after EndGame has been through, so that the answer shows the proficiency the team's own
    // heroes have now.
    for (const auto& hero : answer.actors)
        if (const Ptr<ActorSchema> own = team.FindActor(hero->_id)) hero->proficiency = own->proficiency;
}

// The first key holds the day of a team's last counted duel, the second the whole duel record of a
// neighbour as JSON.
constexpr const char *DuelDays = "last duel", *DuelsOnTheRoad = "duels on the road";

}  // namespace

// Compares the posted day with today and clears today's counts when they differ; the totals stay.
// The day itself is not posted here, so the counts are cleared again on each call until CountDuel
// posts it. A team without a duel record is left alone.
void ForgetYesterdaysDuels(const Accounts& accounts, int64_t now, TeamSchema& team) {
    if (team.duel && accounts.Posted(DuelDays).ValueOf(team._id) != Format("{0}", DayOf(now)))
        team.duel->todayWin = team.duel->todayLose = 0;
}
// Old counts must be cleared before the new day is posted, or yesterday's wins would pass for
// today's. The team needs a duel record. A result that is neither victory nor defeat adds nothing
// but still marks the day.
void CountDuel(Accounts& accounts, int64_t now, TeamSchema& team, Arena::GameResultState result) {
    ForgetYesterdaysDuels(accounts, now, team);
    DuelSchema& duels = *team.duel;
    const bool isWon = result == Arena::GameResultState::Victory, isLost = result == Arena::GameResultState::Defeat;
    duels.todayWin += isWon;
    duels.totalWin += isWon;
    duels.todayLose += isLost;
    duels.totalLose += isLost;
    accounts.Post(DuelDays, team._id, Format("{0}", DayOf(now)));
}

// Wraps the posted record in a passing TeamSchema so that the same day check serves neighbours
// too. With nothing posted it starts from a new record, and the cleared counts are not written
// back.
Ptr<DuelSchema> DuelsOfNeighbour(const Accounts& accounts, int64_t now, const String& teamId) {
    const String kept = accounts.Posted(DuelsOnTheRoad, teamId);
    TeamSchema neighbour;
    neighbour._id = teamId;
    neighbour.duel = kept.empty() ? std::make_shared<DuelSchema>() : FromJson<DuelSchema>(kept);
    ForgetYesterdaysDuels(accounts, now, neighbour);
    return neighbour.duel;
}
// Two things get posted under the neighbour's id: the day, inside CountDuel, and then the record
// itself. Without the second the counts would be lost with the local team.
void CountDuelOfNeighbour(Accounts& accounts, int64_t now, const String& teamId, Arena::GameResultState result) {
    TeamSchema neighbour;
    neighbour._id = teamId;
    neighbour.duel = DuelsOfNeighbour(accounts, now, teamId);
    CountDuel(accounts, now, neighbour, result);
    accounts.Post(DuelsOnTheRoad, teamId, ToJson(*neighbour.duel));
}

// For game types outside Dominion the answer is left as it came.
void EndAgainstOthers(Caller& caller, const LiveResult& result, GameRequest::EndArenaBattle::ResponseData& answer) {
    if (GameType::IsDominion(result.room->type)) EndAtTheRing(caller, result, answer);
}

}  // namespace game
