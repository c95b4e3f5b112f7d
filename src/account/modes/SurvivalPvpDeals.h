#pragma once

#include "account/economy/Deal.h"
#include "account/modes/SurvivalPvpEntrySchemaUtil.h"
#include "data/PvpRecords.h"

namespace game {

/// The rules of the House of Shut Doors about an account: who may go in, and what a run leaves behind. Screen and server ask here.
struct SurvivalPvpDeals {
    static constexpr int32_t Taken = -1;  // in place of a reward's rank
    static const SurvivalPvpData& Rules();
    /// One to go in, and one that guards a door.
    static bool HasSquads(const TeamSchema& team);
    /// Who stands in a squad; of an unfinished run those who are in the ring, the fallen too.
    static List<SurvivalPvpEntrySchemaUtil::Fighter> HeroesOf(const TeamSchema& team, int32_t squadIdx, const SurvivalPvpEntrySchema* run);
    /// For so many milliseconds after a week's end nobody goes in.
    static int64_t PreparationLeft(int64_t now);
    static bool IsPreparing(int64_t now) { return PreparationLeft(now) > 0; }
    static int64_t WeekLeft(int64_t now);
    /// The same doors that week: a run ends with it.
    static bool IsInRun(const SurvivalPvpEntrySchema& entry, int64_t now);

    /// A new week: nobody has got anywhere yet.
    static void ResetTier(SurvivalPvpEntrySchema& entry);
    /// Takes one of the day's tries, and the attack squad as it is.
    static void BeginRun(const TeamSchema& team, SurvivalPvpEntrySchema& entry, int32_t cycle, int64_t now);
    /// What those who came out of a door look like. Heroes that the company doesn't own are left out.
    static void KeepStates(const TeamSchema& team, SurvivalPvpEntrySchema& entry, const List<Ptr<SurvivalPvpActorStateSchema>>& changed);
    /// Before this door, with the score that is shown there. Who hasn't got past his first one gives his head start back. True: it is the
    /// company's best.
    static bool EndRun(SurvivalPvpEntrySchema& entry, int32_t score, int32_t cycle);
    static Deal TakeReward(SurvivalPvpEntrySchema& entry);
};

}  // namespace game
