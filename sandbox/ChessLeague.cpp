/*
 * Keeps the league's standings, and the duels whose Chalk is still owed, as short texts posted in
 * Accounts by season and team. The object itself holds only the moment it was made for and the
 * season of that moment. Ranking joins the posted rows with computed ones for the neighbours and
 * numbers them. Of and End first settle a season that is over, so that a duel is added to a row of
 * the current one.
 */
#include "sandbox/ChessLeague.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/HeroRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "engine/base/Sort.h"
#include "engine/json/Json.h"
#include "engine/record/RecordJson.h"
#include "engine/text/Format.h"
#include "sandbox/Accounts.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"

namespace game {
namespace {

// Each season has a board of its own, so Settle can still read the old standings when a new season
// has begun.
String SeasonOf(int64_t start) { return Format("chess season {0}", start); }
// By team, the start of the season in which its row was last written.
constexpr const char* LastSeasons = "last chess season";
constexpr const char* OpenDuels = "open chess duel";

/// From beginners to the best lamp of all.
Ptr<ChessRankEntrySchema> EntryOfNeighbour(size_t index) {
    constexpr int32_t Most = 3200;
    const auto& all = Neighbours::All();
    const TeamSchema& team = *all[index];
    // Seeded by the index, so a neighbour gets the same numbers at each call and none of them has
    // to be stored.
    MersenneTwister random(int32_t(index) + 1);
    const auto entry = std::make_shared<ChessRankEntrySchema>();
    entry->teamId = ChessLeague::IdOf(team._id);
    entry->teamName = ChessLeague::NameOf(team);
    // Spreads the neighbours evenly from 0 to Most: of nine, the one with index 4 gets 4 * 3200 /
    // 8 = 1600. The list must hold at least two.
    entry->lp = int32_t(index * Most / (all.size() - 1));
    entry->leagueTier = ChessRows().GetLeagueTierFromLp(entry->lp);
    entry->battleCnt = 10 + entry->lp / 20 + random.Next(12);
    // The share of wins grows with lp, from 45 percent at 0 to 65 percent at 3200, before the
    // random part is added.
    entry->winCnt = entry->battleCnt * (45 + entry->lp / 160 + random.Next(6)) / 100;
    return entry;
}

}  // namespace

ChessLeague::ChessLeague(Accounts& accounts, int64_t now)
    : accounts(accounts), now(now), season(PlanSchemaUtil::GetCurBaseTimeOfPlan(ChessRows().seasonPlan.get(), now)) {}

int64_t ChessLeague::NextSeasonStart() const { return PlanSchemaUtil::GetBaseTimesOfPlan(ChessRows().seasonPlan.get(), now).next; }

String ChessLeague::NameOf(const TeamSchema& team) {
    constexpr const char* Countries[] = {"KOR", "SWE", "BRA", "FRA", "CAN", "JPN", "DEU", "IND"};
    const Ptr<ActorSchema> hero = Neighbours::Representative(team);
    String country = team.country;
    // The number picks the country, so it is the same each time: 13 % 8 = 5 gives JPN.
    if (country.empty() && team.isAI) country = Countries[size_t(std::atoi(std::string(team.nameNo).c_str())) % std::size(Countries)];
    return Format("{0}#{1}#{2}#{3}#{4}", team.name, team.nameNo, country, hero ? hero->race : 0, hero ? hero->costume : 0);
}

bool ChessLeague::IsNeighbour(const String& chessId) { return Neighbours::Find(TeamIdOf(chessId)) != nullptr; }

// ---- standings ----

void ChessLeague::Write(const String& teamId, const ChessRankEntrySchema& entry) const {
    accounts.Post(SeasonOf(season), teamId, ToJson(entry));
    // SettleLastSeason goes by this mark; once it names the current season, nothing is settled
    // again.
    accounts.Post(LastSeasons, teamId, Format("{0}", season));
}

List<Ptr<ChessRankEntrySchema>> ChessLeague::Ranking(int64_t when) const {
    List<Ptr<ChessRankEntrySchema>> rows = Empty;
    for (const auto& [team, word] : accounts.Posted(SeasonOf(when))) rows.push_back(FromJson<ChessRankEntrySchema>(word.View()));
    for (size_t i = 0; i < Neighbours::All().size(); ++i) rows.push_back(EntryOfNeighbour(i));
    // Equal lp is decided by teamId, so each place is given once: 1600, 1600 and 900 get ranks 1,
    // 2 and 3.
    Sort(rows, [](const auto& a, const auto& b) { return a->lp != b->lp ? a->lp > b->lp : a->teamId < b->teamId; });
    for (size_t i = 0; i < rows.size(); ++i) rows[i]->rank = int32_t(i) + 1;
    return rows;
}

void ChessLeague::SettleLastSeason(TeamSchema& team) const {
    // An empty word reads as 0, which stands for no season to settle.
    const int64_t last = std::atoll(std::string(accounts.Posted(LastSeasons).ValueOf(team._id)).c_str());
    const bool isKnown = season != 0;  // not while a client in the same process reads the rules anew
    if (isKnown && last != 0 && last != season) Settle(team, last);
}

ChessRankEntrySchema ChessLeague::Of(TeamSchema& team) {
    SettleLastSeason(team);
    const String id = IdOf(team._id);
    // Goes through the whole ranking because rank is worked out only there; the one in a posted
    // row may be outdated.
    for (const auto& entry : Ranking())
        if (entry->teamId == id) return *entry;
    ChessRankEntrySchema none;
    none.teamId = id;
    none.teamName = NameOf(team);
    none.leagueTier = -1;
    return none;
}

void ChessLeague::Settle(TeamSchema& team, int64_t last) const {
    const String id = IdOf(team._id);
    // Ranks are worked out anew from the old board, that of the last season in which the team has
    // a row, however many have passed since.
    for (const auto& entry : Ranking(last)) {
        if (entry->teamId != id) continue;
        // A row without battles, such as one only carried over from the season before, brings no
        // letter.
        if (const auto rewards = entry->battleCnt > 0 ? ChessRows().MakeSeasonRewards(entry->leagueTier, entry->lp, entry->rank) : Empty;
            !rewards.empty()) {
            const auto letter = std::make_shared<MailSchema>();
            JsonWriter words;
            words.BeginObject()
                .Name("leagueTier")
                .Int(entry->leagueTier)
                .Name("lp")
                .Int(entry->lp)
                .Name("rank")
                .Int(entry->rank)
                .EndObject();
            letter->title = "$ChessSeasonReward";
            letter->msg = String(words.Take());
            letter->rewardGens = rewards;
            PutIntoBox(team, letter);
        }
        // Has to follow the letter, which names the tier and lp of the old season.
        const auto next = ChessRows().GetNewLeagueTierAndLpWhenSeasonEnd(entry->leagueTier, entry->lp, entry->battleCnt, entry->winCnt);
        entry->leagueTier = next.leagueTier;
        entry->lp = next.lp;
        entry->battleCnt = entry->winCnt = 0;
        // Goes to the board of the current season and moves the mark, so the letter is sent once.
        return Write(team._id, *entry);
    }
}

// ---- duels ----

void ChessLeague::End(TeamSchema& team, const ChessServer::Outcome& outcome) {
    ChessRankEntrySchema entry = Of(team);
    if (outcome.changesLp) {
        const bool isWin = outcome.isWin;
        // CalcLpInc takes the winner first, so the two change places after a defeat.
        const auto after =
            isWin ? ChessRows().CalcLpInc(outcome.ownLp, outcome.rivalLp) : ChessRows().CalcLpInc(outcome.rivalLp, outcome.ownLp);
        // Adds only the change, as the row may have moved on from ownLp: with ownLp 1000, a new
        // value of 1020 and 1010 in the row, it becomes 1030. It never falls below 0.
        entry.lp = std::max(0, entry.lp + (isWin ? after.newWinTeamLp : after.newLoseTeamLp) - outcome.ownLp);
    }
    // Tier -1 marks a team without a row, whose first tier follows from lp alone; later ones also
    // depend on the tier held.
    entry.leagueTier =
        entry.leagueTier < 0 ? ChessRows().GetLeagueTierFromLp(entry.lp) : ChessRows().GetLeagueTierByLpChange(entry.leagueTier, entry.lp);
    ++entry.battleCnt;
    entry.winCnt += outcome.isWin;
    entry.teamName = NameOf(team);
    Write(team._id, entry);
    // A victory with 4 kills is written as "1 4", which OpenDuel reads back.
    if (outcome.isFought) accounts.Post(OpenDuels, team._id, Format("{0} {1}", int32_t(outcome.isWin), outcome.killCount));
}

ChessLeague::Duel ChessLeague::OpenDuel(const TeamSchema& team) const {
    int isWin = 0, killCount = 0;
    const std::string word(accounts.Posted(OpenDuels).ValueOf(team._id));
    // Both numbers must be there; the empty word left by CloseDuel gives none, so isOpen is false.
    const bool isOpen = std::sscanf(word.c_str(), "%d %d", &isWin, &killCount) == 2;
    return {isOpen, isWin != 0, killCount};
}
void ChessLeague::CloseDuel(const TeamSchema& team) { accounts.Post(OpenDuels, team._id, Empty); }

}  // namespace game
