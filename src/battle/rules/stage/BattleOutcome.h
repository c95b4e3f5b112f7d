#pragma once

#include "battle/rules/stage/BattleResult.h"
#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace game {

struct BattleStat;
struct BattleViewParam;
struct KillDesc;

/// How a battle went: all that its end tells the server, and that its report shows. Stage::Outcome() draws it up.
struct BattleOutcome {
    Ptr<BattleViewParam> battle;  // what was fought; null in one that nobody entered by the battle's screen
    BattleResult result = BattleResult::None;
    bool IsWon() const { return result == BattleResult::GameClear; }
    bool gaveUp = false;
    List<String> heroes = Empty;                     // ids of the player's, in their order
    List<String> survivors = Empty, fallen = Empty;  // the same, apart
    List<int32_t> races = Empty;                     // theirs
    List<Ptr<KillDesc>> kills = Empty;               // by race, elites apart
    int32_t rank = 0;                                // a bit for each star; none without a victory
    float seconds = 0;                               // played
    List<Ptr<BattleStat>> statistics = Empty;        // of the player's heroes, with those whom they summoned
};

}  // namespace game
