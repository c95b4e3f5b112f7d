#pragma once

#include "account/economy/Deal.h"

namespace game {

struct DominionSchema;
struct TeamSchema;

/// What games at the Ring of Lamps do to a company: its lamp, its points, and how much at home its heroes are there.
///
/// Each metal has five lamps; 100 points open three games for the next one, a defeat without any points three games for the present one.
struct DominionDeals {
    static constexpr int32_t First = 1, Challenger = 31;  // lamps

    /// How likely a side wins, by both average ratings.
    static float Expect(float ours, float theirs);
    /// The servers' part. `result` is Arena::GameResultState.
    static void PlayRanked(DominionSchema& league, int32_t result, float expected);
    /// The same on the player's side: lamp, points and series are the server's word, the rest is worked out.
    static void EndRanked(DominionSchema& league, const DominionSchema& now, int32_t result);
    /// What answers don't tell: both sides work it out.
    static void CountGame(DominionSchema& league, int32_t result);
    /// All who have that lamp are one league: points count for one lamp only, and whoever loses one would stand above those who keep it.
    static String LeagueOf(int32_t tier);
    /// The heroes, by their ids, were in a game to its end.
    static Deal EndGame(TeamSchema& team, const List<String>& heroes);
};

}  // namespace game
