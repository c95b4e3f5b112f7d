#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "data/EventRecords.h"

namespace game {

struct Deal;
struct MissionData;
struct TeamSchema;

/// Season passes: points earned by playing make ranks, and ranks give rewards. The server and the client count by these same rules.
struct SeasonPassUtil {
    static bool IsOpened(int32_t type, int64_t curServerTick);
    /// The first that is open; null when none is.
    static const SeasonPassData* FindOpenedSeasonPassData(int64_t curServerTick);
    /// The same for one company: null also while it has no pass yet, for its first season begins some days after it has set out.
    static const SeasonPassData* FindSeasonOf(const TeamSchema& team, int64_t curServerTick);
    static Ptr<SeasonPassSchema> Begin(TeamSchema& team, int32_t type, int64_t curServerTick);
    /// Those that run and that the company has been long enough on the road for.
    static List<Ptr<SeasonPassSchema>> BeginDue(TeamSchema& team, int64_t curServerTick);
    /// Opens the paid row. For whoever buys it before the season has come to him, it begins now.
    static void Unlock(TeamSchema& team, int32_t type, int64_t curServerTick);
    /// Those that run and aren't among the types that a team has.
    static List<const SeasonPassData*> GetCreatableSeasonPassDatas(const List<int32_t>& existingTypes, int64_t curServerTick);
    /// The reward at `idx` of the pass's list.
    static bool CanGetReward(const SeasonPassSchema& pass, int32_t idx, int64_t curServerTick);
    /// All that was reached and hasn't been taken, also when the season is over.
    static List<Ptr<RewardGenData>> WaitingRewards(const SeasonPassSchema& pass, const SeasonPassData& data);
    static Deal TakeReward(SeasonPassSchema& pass, int32_t idx);
    /// Points can be had for Amber, too; up to those of the last rank.
    static GameResources MakePointCosts(const SeasonPassData& data, int32_t pt);
    static Deal BuyPoints(SeasonPassSchema& pass, const SeasonPassData& data, int32_t pt);
    /// Earns points on every pass that runs, as far as each day's limit allows.
    static void ProcessDailyAction(const List<Ptr<SeasonPassSchema>>& passes, SeasonPassDailyActionType actionType, int32_t count,
                                   int64_t curServerTick);
    /// The same for a company. Whoever plays on over a season's midnight earns from its first battle on.
    static void Count(TeamSchema& team, SeasonPassDailyActionType actionType, int32_t count, int64_t curServerTick);
    /// Only everyday missions earn points.
    static void OnMissionWon(TeamSchema& team, const MissionData& mission, int64_t curServerTick);
};

}  // namespace game
