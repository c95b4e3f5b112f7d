#pragma once

#include "data/BattleStatRecords.h"
#include "sandbox/Sandbox.h"

namespace game {

/// What a company's own client says of a battle.
struct BattleReport {
    bool isWon = false;
    List<String> survivors = Empty, fallen = Empty;
    List<int32_t> races = Empty;  // of both
    List<Ptr<KillDesc>> kills = Empty;
};

/// The ledger of battles. Clients decide them; so what they tell counts once for each beginning, and only as far as it can be true.
struct Battles {
    /// What is being fought, where an open battle names the mission. Points of the road lie below 0.
    enum : int32_t { Awakening = 0, PaidManor = 100000, FreeManor = 200000, League = 300000, Fort = 400000, Door = 500000 };
    /// Nobody has won earlier than after this share of what the fastest victory of the kind takes. 0: tests fight faster than anybody.
    static inline double shortest = 0.5;

    /// Returns the seed by which the end names it. Whatever the company fought before has no end any more.
    static int32_t Begin(Caller& caller, int32_t what, int32_t stageId, int32_t seed = 0);
    /// The battle of that seed is over, and nothing is open now. Refuses one that never began or has ended, and a victory that came at
    /// once.
    static OpenBattle Fought(Caller& caller, int32_t seed, bool isWon);
    /// The same with all that is reported of it. What remains names the company's own heroes, each once, no more than fight together, and
    /// as many enemies as anybody meets. A victory of nobody is refused.
    static OpenBattle Fought(Caller& caller, int32_t seed, BattleReport& report);

    // Of games with others the live server knows the end. Only those are paid for whose beginning the company has paid.
    static bool BeginGame(const Caller& caller, const String& gameId);  // false: it has begun already
    static bool EndGame(const Caller& caller, const String& gameId);    // false: it hasn't begun, or is paid already
};

}  // namespace game
