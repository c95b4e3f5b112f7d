/*
 * Keeps a team's season passes: begins them, earns or sells points, and tells which rewards are
 * due. Only points are stored; ranks are worked out from them through the season's data whenever a
 * reward is checked. An action enters through Count, which begins passes that are due and then
 * lets ProcessDailyAction add points to each open one within its daily limit. Taking a reward or
 * buying points changes the pass at once and returns a Deal that names the cause and, for points,
 * the price.
 */
#include "account/progress/SeasonPassUtil.h"

#include <algorithm>
#include <cmath>

#include "account/adventure/FirstSteps.h"
#include "account/economy/Deal.h"
#include "account/progress/Mornings.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/Rows.h"
#include "data/TeamRecords.h"

namespace game {
namespace {

// Null stands for missing balance data, an unknown type and a season that isn't running alike, so
// callers need only one check.
const SeasonPassData* FindOpen(int32_t type, int64_t tick) {
    const SeasonPassBalanceData* passes = BalanceManager::GetSeasonPassBalanceData();
    const SeasonPassData* data = passes ? passes->FindSeasonPassData(type) : nullptr;
    return data && data->IsInTimeRange(tick) ? data : nullptr;
}

/// The reward at `idx` is reached, and nobody has taken it.
bool Waits(const SeasonPassSchema& pass, const SeasonPassData& data, int32_t idx) {
    // Time isn't looked at here: CanGetReward adds that check through FindOpen, while
    // WaitingRewards leaves it out and so still finds rewards of a season that has ended.
    const SeasonPassRewardData* reward = RowAt(data.rewardDatas, idx);
    return reward && !pass.gainedRewardIdxs.Contains(idx) && (!reward->isPremium || pass.isUnlocked) &&
           data.CalcRankByPt(pass.pt) >= reward->reqRank;
}

}  // namespace

int32_t SeasonPassData::GetMaxPt() const {
    // Takes the highest rank that a reward asks for, whatever the order of the rows. With ranks 1,
    // 30 and 10 and 100 points a rank, the cap is 3000.
    int32_t highest = 0;
    for (const Ptr<SeasonPassRewardData>& reward : rewardDatas) highest = std::max(highest, reward->reqRank);
    return highest * reqPtForRankUp;
}
int32_t SeasonPassData::CalcRankUpCrystalCost(int32_t pt) const {
    // Keeps the division below from a zero divisor; such a season charges nothing for points.
    if (reqPtForRankUp < 1) return 0;
    const float ranks = float(pt) / float(reqPtForRankUp);  // both sides charge what single precision makes of it
    // The setting is the price of one whole rank, and parts of a rank are rounded up. At 50 a rank
    // of 100 points, 25 points come to 12.5 and cost 13.
    return int32_t(std::ceil(float(rankUpCrystalCostMax) * ranks));
}

int32_t SeasonPassData::GetIncPtByActionType(SeasonPassDailyActionType type) const {
    using enum SeasonPassDailyActionType;
    switch (type) {
        case EnergyCost:
            return ptPerEnergyCostAction;
        case MissionVictory:
            return ptPerMissionVictoryAction;
        case RaidVictory:
            return ptPerRaidVictoryAction;
        case WorldBossVictory:
            return ptPerWorldBossVictoryAction;
        case FlagPvpBattle:
            return ptPerFlagPvpBattleAction;
        case ChessEnemyKill:
            return ptPerChessEnemyKillAction;
        default:
            return 0;
    }
}
int32_t SeasonPassData::GetMaxActionCnt(SeasonPassDailyActionType type) const {
    using enum SeasonPassDailyActionType;
    switch (type) {
        case EnergyCost:
            return maxUsedEnergyActionCnt;
        case MissionVictory:
            return maxMissionVictoryActionCnt;
        case RaidVictory:
            return maxRaidVictoryActionCnt;
        case WorldBossVictory:
            return maxWorldBossVictoryActionCnt;
        case FlagPvpBattle:
            return maxFlagPvpBattleActionCnt;
        case ChessEnemyKill:
            return maxChessEnemyKillActionCnt;
        // A limit of 0 makes ProcessDailyAction skip a type that isn't listed here before it
        // counts anything.
        default:
            return 0;
    }
}

bool SeasonPassUtil::IsOpened(int32_t type, int64_t now) { return FindOpen(type, now) != nullptr; }

const SeasonPassData* SeasonPassUtil::FindOpenedSeasonPassData(int64_t now) {
    // With no types to leave out, the list holds every open season in the order of the data, and
    // its first one is taken.
    const List<const SeasonPassData*> open = GetCreatableSeasonPassDatas(Empty, now);
    return open.empty() ? nullptr : open.front();
}
const SeasonPassData* SeasonPassUtil::FindSeasonOf(const TeamSchema& team, int64_t now) {
    const SeasonPassData* pass = FindOpenedSeasonPassData(now);
    return pass && team.FindSeasonPass(pass->type) ? pass : nullptr;
}

Ptr<SeasonPassSchema> SeasonPassUtil::Begin(TeamSchema& team, int32_t type, int64_t now) {
    const auto pass = std::make_shared<SeasonPassSchema>(
        SeasonPassSchema{.teamId = team._id, .type = type, .gainedRewardIdxs = Empty, .lastDailyActResetTime = now});
    // The team and the caller share this one object, so what Unlock sets on the returned pass is
    // set on the team's pass too.
    team.seasonPasses.push_back(pass);
    return pass;
}
List<Ptr<SeasonPassSchema>> SeasonPassUtil::BeginDue(TeamSchema& team, int64_t now) {
    // Types are gathered from every pass that the team holds, ended ones included, so a type is
    // not begun a second time.
    List<int32_t> existing = Empty;
    for (const Ptr<SeasonPassSchema>& pass : team.seasonPasses) existing.push_back(pass->type);
    List<Ptr<SeasonPassSchema>> begun = Empty;
    // The list of seasons is complete before the loop starts, so the passes that Begin appends to
    // the team don't affect it. A team that is too new gets an empty result and is tested again at
    // the next call.
    for (const SeasonPassData* data : GetCreatableSeasonPassDatas(existing, now))
        if (FirstSteps::AreDone(team) && Mornings::SeenBy(team, now) >= Mornings::Season) begun.push_back(Begin(team, data->type, now));
    return begun;
}
void SeasonPassUtil::Unlock(TeamSchema& team, int32_t type, int64_t now) {
    const Ptr<SeasonPassSchema> own = team.FindSeasonPass(type);
    (own ? own : Begin(team, type, now))->isUnlocked = true;
}

List<const SeasonPassData*> SeasonPassUtil::GetCreatableSeasonPassDatas(const List<int32_t>& existing, int64_t now) {
    List<const SeasonPassData*> creatable = Empty;
    if (const SeasonPassBalanceData* passes = BalanceManager::GetSeasonPassBalanceData())
        for (const Ptr<SeasonPassData>& data : passes->seasonPassDatas)
            if (data->IsInTimeRange(now) && !existing.Contains(data->type)) creatable.push_back(data.get());
    return creatable;
}

bool SeasonPassUtil::CanGetReward(const SeasonPassSchema& pass, int32_t idx, int64_t now) {
    const SeasonPassData* data = FindOpen(pass.type, now);
    return data && Waits(pass, *data, idx);
}
List<Ptr<RewardGenData>> SeasonPassUtil::WaitingRewards(const SeasonPassSchema& pass, const SeasonPassData& data) {
    List<Ptr<RewardGenData>> rewards = Empty;
    for (int32_t idx = 0; idx < std::ssize(data.rewardDatas); ++idx)
        if (Waits(pass, data, idx)) rewards.push_back(data.rewardDatas[size_t(idx)]->rewardGen);
    return rewards;
}

Deal SeasonPassUtil::TakeReward(SeasonPassSchema& pass, int32_t idx) {
    // Only notes the index, which is what makes Waits refuse it from now on. CanGetReward has to
    // be asked before this, since nothing is checked here.
    pass.gainedRewardIdxs.push_back(idx);
    return {AnalyticsActionType::GetSeasonPassReward};
}

GameResources SeasonPassUtil::MakePointCosts(const SeasonPassData& data, int32_t pt) {
    return {GameResourceDataUtil::MakePointCost(GameResourceType::Crystal, data.CalcRankUpCrystalCost(pt))};
}
Deal SeasonPassUtil::BuyPoints(SeasonPassSchema& pass, const SeasonPassData& data, int32_t pt) {
    // The price depends on the number of points bought and not on those the pass already has, so
    // it comes out the same before or after this line.
    pass.pt += pt;
    return {AnalyticsActionType::BuySeasonPassPt, MakePointCosts(data, pt)};
}

void SeasonPassUtil::ProcessDailyAction(const List<Ptr<SeasonPassSchema>>& passes, SeasonPassDailyActionType type, int32_t count,
                                        int64_t now) {
    for (const Ptr<SeasonPassSchema>& pass : passes) {
        const SeasonPassData* data = pass ? FindOpen(pass->type, now) : nullptr;
        if (!data) continue;
        // No timer clears the daily counts; the first action in a new period does. This must come
        // before GetActionCnt is read below, or the counts of an earlier day would use up today's
        // limit.
        if (PlanSchemaUtil::GetPeriodStart(data->actionResetPlan, pass->lastDailyActResetTime) !=
            PlanSchemaUtil::GetPeriodStart(data->actionResetPlan, now)) {
            pass->ClearAllActionCounts();
            pass->lastDailyActResetTime = now;
        }
        const int32_t most = data->GetMaxActionCnt(type);
        // A limit of -1 means none. Otherwise only what is left of the day counts: with a limit of
        // 10, 8 done and 5 more coming in, 2 are counted. A used-up limit gives 0 or less, and the
        // pass is skipped.
        const int32_t counted = most == -1 ? count : std::min(count, most - pass->GetActionCnt(type));
        if (counted <= 0) continue;
        pass->IncActionCount(type, counted);
        // The sum is made in 64 bits and capped before it is narrowed, so a large count can't
        // overflow. At 2950 points, a gain of 100 under a cap of 3000 ends at 3000.
        pass->pt = int32_t(std::min<int64_t>(pass->pt + int64_t(counted) * data->GetIncPtByActionType(type), data->GetMaxPt()));
    }
}

void SeasonPassUtil::Count(TeamSchema& team, SeasonPassDailyActionType type, int32_t count, int64_t now) {
    // Has to run first: ProcessDailyAction goes only through passes that the team already holds,
    // so a season begun here gets this very action counted.
    BeginDue(team, now);
    ProcessDailyAction(team.seasonPasses, type, count, now);
}
void SeasonPassUtil::OnMissionWon(TeamSchema& team, const MissionData& mission, int64_t now) {
    if (mission.setType == int32_t(MissionSetType::Normal)) Count(team, SeasonPassDailyActionType::MissionVictory, 1, now);
}

}  // namespace game
