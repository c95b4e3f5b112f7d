/*
 * Works out what a ranked game does to rating, points, lamp and series, and what any game adds to
 * streaks and proficiency. `PlayRanked` moves the rating first, then either plays on in an open
 * promotion series or changes the points, which may open or end a series. `EndRanked` takes over
 * those results and adds the count of the game itself. A series is a list of results with `Open`
 * for games to come; an empty list means that none is going on.
 */
#include "account/modes/DominionDeals.h"

#include <algorithm>
#include <cmath>

#include "core/Numbers.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"

namespace game {
namespace {

enum Result : int32_t { Open = -1, Defeat, Victory, Draw };
constexpr int32_t AfterSeries = 70;  // points, unless there is a new lamp

// Without balance data the rules are those of an empty record, so callers needn't test for null.
const DominionCommonData& Rules() {
    static const DominionCommonData none;
    const ArenaBalanceData* rows = BalanceManager::GetArenaBalanceData();
    return rows && rows->dominionCommonData ? *rows->dominionCommonData : none;
}
List<int32_t> Begin(int32_t games) {
    List<int32_t> series = Empty;
    series.resize(size_t(std::max(0, games)), Open);
    return series;
}
int32_t Count(const List<int32_t>& series, int32_t result) { return int32_t(std::count(series.begin(), series.end(), result)); }
// There has to be an open place, or this would write past the end. Both series are emptied at the
// latest when their last place is filled, so one that is still going on has one.
void Fill(List<int32_t>& series, int32_t result) { *std::find(series.begin(), series.end(), int32_t(Open)) = result; }

/// Points rest while it goes on.
void PlayPromotion(DominionSchema& league, int32_t result) {
    List<int32_t>& series = league.promotionSeries;
    Fill(series, result);
    const int32_t wins = Count(series, Victory), needed = Rules().requireWinCountForPromote;
    // It goes on while the wins can still suffice. If 2 of 3 are needed, two defeats end it early;
    // a draw uses up a game without being a win.
    if (wins < needed && wins + Count(series, Open) >= needed) return;
    series = Empty;
    league.lp = wins >= needed ? 0 : AfterSeries;
    league.tier += wins >= needed;
}
/// Half of the games and more lost: one lamp less. Whoever can't lose so many any more keeps his.
void PlayDemotion(DominionSchema& league, int32_t result) {
    List<int32_t>& series = league.demotionSeries;
    Fill(series, result);
    // Rounded up: of 3 games 2 lost are too many, of 4 also 2.
    const int32_t needed = (Rules().demotionSeriesCount + 1) / 2, lost = Count(series, Defeat);
    if (lost < needed && lost + Count(series, Open) >= needed) return;
    series = Empty;
    if (lost < needed) return;
    league.lp = AfterSeries;
    --league.tier;
}

}  // namespace

// The usual Elo formula: equal ratings give 0.5, and 400 points more give about 0.91.
float DominionDeals::Expect(float ours, float theirs) { return 1 / (1 + std::pow(10.0f, (theirs - ours) / 400)); }

void DominionDeals::PlayRanked(DominionSchema& league, int32_t result, float expected) {
    const float score = result == Victory ? 1.0f : result == Draw ? 0.5f : 0.0f;
    if (league.mmr <= 0) league.mmr = Rules().defaultMmr;
    // Between equals a victory brings 16 and a draw nothing; the less a result was expected, the
    // more it moves the rating.
    league.mmr = std::max(0, league.mmr + int32_t(std::lround(32 * (score - expected))));
    league.tier = std::max(league.tier, First);
    if (!league.promotionSeries.empty()) return PlayPromotion(league, result);

    // Taken before the points change: the defeat that uses up the last points doesn't open a
    // demotion series yet, only the next one does.
    const bool hadNone = league.lp <= 0;
    // Between equals a victory brings 20 points and a defeat costs 15.
    if (result == Victory) league.lp += int32_t(std::lround(15 + 10 * (1 - expected)));
    if (result == Defeat) league.lp = std::max(0, league.lp - int32_t(std::lround(10 + 10 * expected)));
    if (!league.demotionSeries.empty()) PlayDemotion(league, result);
    else if (result == Defeat && hadNone && league.tier > First) league.demotionSeries = Begin(Rules().demotionSeriesCount);
    if (league.lp < Rules().requireLeaguePointForPromote || league.tier >= Challenger) return;
    // What goes beyond the bound is cut off, and a demotion series still open is dropped, so the
    // two kinds never run together.
    league.lp = Rules().requireLeaguePointForPromote;
    league.demotionSeries = Empty;
    league.promotionSeries = Begin(Rules().promotionSeriesCount);
}

void DominionDeals::EndRanked(DominionSchema& league, const DominionSchema& now, int32_t result) {
    league.lp = now.lp;
    league.tier = now.tier;
    league.promotionSeries = now.promotionSeries;
    league.demotionSeries = now.demotionSeries;
    CountGame(league, result);
    // A company without a league stays without one.
    if (!league.leagueId.empty()) league.leagueId = LeagueOf(league.tier);
}
void DominionDeals::CountGame(DominionSchema& league, int32_t result) {
    constexpr size_t Kept = 5;
    int32_t& streak = league.winningStreak;
    // Victories count up from 0 and defeats down, so a defeat after three victories gives -1.
    if (result == Victory) streak = std::max(0, streak) + 1;
    if (result == Defeat) streak = std::min(0, streak) - 1;
    if (result == Draw) streak = 0;
    league.recentGames.push_back(result);
    if (league.recentGames.size() > Kept) league.recentGames.erase(league.recentGames.begin());
}

// Lamps count from 1 and leagues from 0: lamp 1 belongs to "lamps0".
String DominionDeals::LeagueOf(int32_t tier) { return "lamps" + std::to_string(std::max(tier, First) - First); }

Deal DominionDeals::EndGame(TeamSchema& team, const List<String>& heroes) {
    for (const String& id : heroes)
        if (const Ptr<ActorSchema> hero = team.FindActor(id))  // borrowed ones are nobody's
            hero->proficiency = std::min(hero->proficiency + Rules().incProficiencyPerGame, Rules().maxProficiency);
    return {};
}

}  // namespace game
