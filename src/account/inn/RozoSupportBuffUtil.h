#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "data/InnRecords.h"
#include "engine/base/Math.h"

namespace game {

struct WorldPointData;

/// What the company's companion does for it: one support at a time, for so many battles of the adventure or until its hours are over.
/// `contType` is where the battle is fought, a RozoSupportBuffContentsType.
class RozoSupportBuffUtil {
public:
    enum class CanUseSupportResult : int32_t { Ok, MaxDailyUseCnt, AlreadyInProgress, NoData };

    static RozoSupportBuffContentsType GetBuffContentsTypeByWorldPoint(const WorldPointData& point);
    static bool IsInProgressSupport(const RozoSupportSchema& support, int64_t now);
    static bool IsApplicableSupport(const RozoSupportSchema& support, int32_t contType, int64_t now);

    /// While one runs there is no other, of whatever kind.
    static CanUseSupportResult CanUseSupport(const RozoSupportSchema& support, int32_t targetSupportType, int64_t now);
    /// In the current period. Those of events count apart.
    static int32_t CalcUseCnt(const RozoSupportSchema& support, bool isEvent, int64_t now);
    static void Use(RozoSupportSchema& support, const RozoSupportData& data, int64_t now);

    // ---- in battles ----
    /// For each hero of the squad, see ExtraBuffOpUtil.
    static List<int32_t> GetApplicableActorBuffOps(const RozoSupportSchema& support, int32_t contType, int64_t now);
    /// `incValue` is in percent. The product ends below 115 for 100 and 15, and gives 114.
    static int32_t CalcBoostedPointRewardValue(int32_t orgValue, int32_t incValue) {
        return exact::ToInt(double(orgValue) * (1 + incValue * 0.01));
    }
    // Both change the list's own entries.
    static void CheckAndApplyPointRewardBoostForRewardGen(const RozoSupportSchema& support, int32_t contType, int64_t now,
                                                          const List<Ptr<RewardGenData>>& rewardGens);
    static void CheckAndApplyPointRewardBoost(const RozoSupportSchema& support, int32_t contType, int64_t now,
                                              const GameResources& rewards);
    /// What comes with the battle that brings the count to a step's number.
    static GameResources GetAccumBonusRewards(const RozoSupportSchema& support, int32_t contType, int32_t incCnt, int64_t now,
                                              MersenneTwister& random);
    /// A battle is over. `rewards` may be null.
    static void CheckAndIncBuffApplyCountAndRecordHistory(RozoSupportSchema& support, int32_t contType, int64_t now,
                                                          const GameResources& rewards);
};

}  // namespace game
