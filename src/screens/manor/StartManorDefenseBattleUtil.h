#pragma once

#include "battle/rules/stage/BattleViewParam.h"
#include "battle/show/report/ReportViewParam.h"

namespace game {

/// Into a manor's battle, from its screen and from the report of the last one.
struct StartManorDefenseBattleUtil {
    /// With `showMsg` a refusal tells the player why.
    static bool CanStartBattle(int32_t manorType, int32_t degree, int32_t squadIdx, bool showMsg);
    /// Where to get lamp oil. From the manors' screen the player may go there at once, and comes back to the same step.
    static void OfferEnergy();
    /// Checks, asks about a full bag, asks the server, and goes. A refusal changes nothing. False: the server isn't asked yet.
    static bool StartBattle(int32_t manorType, int32_t degree, int32_t squadIdx, bool doContinuousBattle,
                            const Ptr<BattleViewOutput>& battleViewOutput);
    /// What the next battle costs, in words: nothing once the day's battles are fought.
    static String CostOfNext();
    /// It holds the manor by itself, and isn't back yet.
    static bool IsAway(int32_t manorType, int32_t squadIdx);
    /// The next squad after this one, and round again, that may fight there now; -1: none.
    static int32_t GetAvailableSquadIdx(int32_t manorType, int32_t squadIdx);
    /// Somebody hasn't fought there today.
    static bool IsAnybodyRested(int32_t manorType);
    /// This squad, while it may fight there; then the next one, or one for which somebody can still be chosen.
    static int32_t WhoseTurnItIs(int32_t manorType, int32_t squadIdx);
    /// Why no further battle of a series can follow. None: it can.
    static ContinuousBattleBrokenType GetContinuousBattleBrokenType(bool isCleared, int32_t manorType, const StageData& stage);
};

}  // namespace game
