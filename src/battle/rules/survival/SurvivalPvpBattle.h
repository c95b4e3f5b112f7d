#pragma once

#include "battle/rules/stage/BattleViewParam.h"
#include "data/PvpRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/Func.h"

namespace game {

/// One door of the House: who waits behind it. A seed always brings them in the same waves.
struct SurvivalPvpDoor {
    int32_t cycle = 1, cycleSeed = 1;
    List<Ptr<TeamSchema>> opponentTeams = Empty;  // each with its own heroes and squads
};

/// How a run stands when the company steps into the ring.
struct SurvivalPvpStanding {
    SurvivalPvpDoor door;
    List<Ptr<SurvivalPvpActorStateSchema>> actorStates = Empty;
    List<Ptr<SurvivalPvpBonusStateSchema>> bonusStates = Empty;
    int32_t bonusGold = 0, score = 0, timeScore = 0;  // the score has the time score in it
    List<int32_t> bonusChestIdxs = Empty, extraBuffOps = Empty;
};

/// What the company brings out of a door. `timeScore` is this door's alone.
struct SurvivalPvpProgress {
    List<Ptr<SurvivalPvpActorStateSchema>> changedActorStates = Empty;
    int32_t bonusGold = 0, score = 0, timeScore = 0;
    List<int32_t> bonusChestIdxs = Empty, extraBuffOps = Empty;
};

/// A run through the House of Shut Doors, as its rules know it: whoever keeps it, a server or nobody else, answers in his own time. An
/// answer that doesn't come has been told to the player; until then nothing happens in the ring.
struct SurvivalPvpBattle : BattleFeature {
    int32_t attrTag = 0;  // today's element, which all opponents have
    int32_t exitCnt = 0;  // breaks that have been taken

    virtual void AskStanding(Func<void(const SurvivalPvpStanding&)> then) = 0;
    /// From now on it is the middle of a door.
    virtual void BeginDoor(Func<void()> then) = 0;
    virtual void AskNextDoor(const SurvivalPvpProgress& progress, Func<void(const SurvivalPvpDoor&)> then) = 0;
    /// The company leaves, and may come back to this door.
    virtual void TakeBreak() = 0;

    /// Its rules and its place in a parameter.
    static Ptr<BattleViewParam> ParamOf(const Ptr<SurvivalPvpBattle>& battle);
};

}  // namespace game
