#pragma once

#include <vector>

#include "battle/rules/stage/BattleViewParam.h"
#include "data/PvpRecords.h"
#include "data/TeamRecords.h"

namespace game {

/// Two companies that meet on the Great Stage. Nobody's account is asked during the battle: all that fights stands here, so a battle can be
/// fought again, by anybody, on any machine.
struct FlagPvpBattle : BattleFeature {
    struct Side {
        Ptr<TeamSchema> team;
        Ptr<FlagPvpEntrySchema> entry;          // its place in the league; null where there is none
        List<Ptr<SquadSchema>> squads = Empty;  // one for each round
    };
    enum class Purpose { League, Replay, Tournament };

    FlagPvpType type = FlagPvpType::Normal;
    Purpose purpose = Purpose::League;
    Side red, blue;             // red: one's own, or the first of a game
    bool isInSeries = false;    // one rival after the other, the last one among them
    std::vector<Side> waiting;  // who comes next
    bool usesReserves = false;
    int64_t timestamp = 0;                  // of its start
    int32_t prevLp = 0, newLp = 0;          // as told in the report of a battle that is fought again
    int32_t roundsWon = 0, roundsLost = 0;  // once it is over, where there were several
    int32_t round = 0, order = 0;           // of a tournament's game

    /// Its rules and its place in a parameter, which still needs the seed.
    static Ptr<BattleViewParam> ParamOf(const Ptr<FlagPvpBattle>& battle);
};

}  // namespace game
