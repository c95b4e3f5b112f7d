/*
 * Keeps the state of special quest packs, and of the matrices that limit them, in a team's
 * records. A pack is offered with the quest groups drawn for it, accepted, and then cancelled or
 * completed; the last three steps also keep its matrix's list of running packs in line. Pack and
 * matrix records are made on first use. The questions about cooldown, rewards and limits read
 * balance data, which the caller may hand over or leave null to have it looked up. Small edits of
 * adventure records follow at the end.
 */
#include <algorithm>

#include "account/adventure/AdventureQuests.h"
#include "account/adventure/SpecialQuestSchemaUtil.h"
#include "account/progress/AchievementEvents.h"
#include "data/AdventureRecords.h"
#include "data/BalanceManager.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"

namespace game {

// ---- packs ----

static const SpecialQuestPackData* OrFind(const SpecialQuestPackData* data, int32_t type) {
    // A row that is handed over wins, and only null is looked up by type. The result can still be
    // null, so each caller checks it.
    const SpecialQuestBalanceData* quests = BalanceManager::GetSpecialQuestBalanceData();
    return data || !quests ? data : quests->FindSpecialQuestPackData(type);
}

// The wait is acceptDelay counted from lastFinishTime, cut short by a daily reset where the matrix
// has one. Finished at 1000 with a delay of 500, a pack has 300 left at 1200 and none from 1500
// on. A type without a row has no wait.
int64_t SpecialQuestPackSchema::GetCooldownTimeToBeAbleToAccept(int64_t now, const SpecialQuestPackData* data) const {
    data = OrFind(data, type);
    if (!data) return 0;
    const int64_t cooldown = std::max<int64_t>(0, lastFinishTime + data->acceptDelay - now);
    const SpecialQuestBalanceData* quests = BalanceManager::GetSpecialQuestBalanceData();
    const SpecialQuestMatrixData* matrix = quests ? quests->FindSpecialQuestMatrixDataByType(type) : nullptr;
    if (cooldown == 0 || !matrix || !matrix->dailyCoolDownReset) return cooldown;
    // A new day ends the waiting, if it comes first.
    const int64_t today = PlanSchemaUtil::GetPeriodStart(matrix->dailyCoolDownResetPlan, now);
    // A finish after today's start waits for tomorrow's start. For an earlier finish the reset has
    // already come, reset - now isn't positive, and the wait is over.
    const int64_t reset = lastFinishTime > today ? today + PlanSchemaUtil::OneDay : today;
    return std::min(cooldown, std::max<int64_t>(0, reset - now));
}

// Asks whether the plan is still open when the pack can next be accepted, not whether it is open
// now. With an end at 1000 and a wait of 150, the pack is already expired at 900, since 1050 is
// past the end. Without a row or a plan it counts as expired.
bool SpecialQuestPackSchema::IsExpired(int64_t now) const {
    const SpecialQuestPackData* data = OrFind(nullptr, type);
    return !data || !data->plan || now + GetCooldownTimeToBeAbleToAccept(now, data) >= data->plan->endDate;
}

// An accepted pack without quest groups counts as completed, because all_of is true for an empty
// list. IsAccepted keeps packs that aren't running out of it.
bool SpecialQuestPackSchema::IsAllQuestsCompleted(const TeamSchema& team) const {
    const AdventureQuests& quests = AdventureQuests::Of(team);
    return IsAccepted() && std::all_of(gids.begin(), gids.end(), [&](int32_t gid) { return quests.IsQuestGroupCompleted(gid); });
}

List<Ptr<RewardGenData>> SpecialQuestPackSchema::GetCompleteRewards(const SpecialQuestPackData* data) const {
    data = OrFind(data, type);
    List<Ptr<RewardGenData>> rewards = Empty;
    if (!data) return rewards;
    rewards.insert(rewards.end(), data->completeRewards.begin(), data->completeRewards.end());
    // Both the slot and the pointer in it may be null; then the fixed rewards stand alone. The
    // picked ones come behind them.
    if (const auto* picked = data->completeRewardCandidates.At(completeRewardIdx); picked && *picked)
        rewards.insert(rewards.end(), (*picked)->rewardGens.begin(), (*picked)->rewardGens.end());
    return rewards;
}

int32_t SpecialQuestPackSchema::GetBattleCategoryRandomSeed(int64_t teamIdTicks) const {
    return SpecialQuestPackData::GetBattleCategoryRandomSeed(teamIdTicks, pickTime, type);
}

// The list holds shared pointers, so the reference stays good when later packs are added and the
// list grows.
SpecialQuestPackSchema& SpecialQuestSchemaUtil::GetPack(TeamSchema& team, int32_t questPackType) {
    if (const auto found = team.FindSpecialQuestPackSchema(questPackType)) return *found;
    const auto made = std::make_shared<SpecialQuestPackSchema>();
    made->teamId = team._id;
    made->type = questPackType;
    made->gids = made->rewardIdxs = made->rewardedGids = made->rewardedQids = Empty;
    // No reward is picked until Offer writes the drawn index.
    made->completeRewardIdx = -1;
    team.specialQuestPacks.push_back(made);
    return *made;
}

// Replaces the draw but leaves completedCnt, the accept and finish times and the matrix alone, so
// an offer neither starts the pack nor ends its cooldown.
void SpecialQuestSchemaUtil::Offer(TeamSchema& team, const SpecialQuestPackData& data, const Drawn& drawn, int64_t pickTime) {
    SpecialQuestPackSchema& pack = GetPack(team, data.questPackType);
    pack.gids = drawn.gids;
    pack.rewardIdxs = drawn.rewardIdxs;
    pack.completeRewardIdx = drawn.completeRewardIdx;
    pack.pickTime = pickTime;
    // A story remembers what was already rewarded across offers; other packs start with nothing
    // rewarded.
    if (data.questPackCategory != int32_t(SpecialQuestPackCategory::Story)) pack.rewardedGids = pack.rewardedQids = Empty;
}

// ---- taken on, given up, done ----

bool SpecialQuestSchemaUtil::IsStory(const SpecialQuestPackData& data) {
    return data.questPackCategory == int32_t(SpecialQuestPackCategory::Story);
}
bool SpecialQuestSchemaUtil::IsPlayedAgain(const SpecialQuestPackData& data, const SpecialQuestPackSchema& pack) {
    return IsStory(data) && pack.completedCnt > 0;
}

// The record hangs on matrixId, not on the pack's type, so types that lead to the same matrixId
// share their limits. Null means that the type has no matrix, and callers then skip the
// bookkeeping.
SpecialQuestMatrixSchema* SpecialQuestSchemaUtil::GetMatrix(TeamSchema& team, int32_t questPackType) {
    const SpecialQuestMatrixData* data = SpecialQuestRows().FindSpecialQuestMatrixDataByType(questPackType);
    if (!data) return nullptr;
    if (const auto found = team.FindSpecialQuestMatrixSchema(data->matrixId)) return found.get();
    const auto made = std::make_shared<SpecialQuestMatrixSchema>();
    made->teamId = team._id;
    made->matrixId = data->matrixId;
    team.specialQuestMatrices.push_back(made);
    return made.get();
}

/// It isn't running any longer.
static void Leave(TeamSchema& team, const SpecialQuestPackData& data, const List<int32_t>& dropStoryPoints) {
    // Erases each entry of this type, so none stays behind to count against maxLiveAccepts.
    if (SpecialQuestMatrixSchema* matrix = SpecialQuestSchemaUtil::GetMatrix(team, data.questPackType))
        std::erase(matrix->currentAccepts, data.questPackType);
    for (const int32_t uid : dropStoryPoints)
        if (const auto point = team.adventure ? team.adventure->GetWorldPoint(uid) : nullptr) {
            // Forgets the battles and ranks of the given points, so that they must be won again.
            // Points that the adventure doesn't have are passed over.
            point->dailyBattleCnt = 0;
            point->lastBattleTime = 0;
            point->ranks = Empty;
        }
}

// The quest groups stay as Offer drew them. A caller that gives another pickTime than the offer's
// also changes what GetBattleCategoryRandomSeed is fed.
void SpecialQuestSchemaUtil::Accept(TeamSchema& team, const SpecialQuestPackData& data, int64_t pickTime, int64_t now) {
    SpecialQuestPackSchema& pack = GetPack(team, data.questPackType);
    pack.lastAcceptTime = now;
    pack.pickTime = pickTime;
    if (!IsStory(data)) pack.rewardedGids = pack.rewardedQids = Empty;
    if (SpecialQuestMatrixSchema* matrix = GetMatrix(team, data.questPackType)) {
        matrix->GetTodayCompletes(now);  // a new day begins for both sides
        matrix->currentAccepts.push_back(data.questPackType);
    }
}

void SpecialQuestSchemaUtil::Cancel(TeamSchema& team, const SpecialQuestPackData& data, const List<int32_t>& dropStoryPoints, int64_t now) {
    SpecialQuestPackSchema& pack = GetPack(team, data.questPackType);
    // Giving up starts the cooldown just as finishing does, but it adds nothing to completedCnt or
    // to the day's completions.
    pack.lastFinishTime = now;
    if (!IsStory(data) || pack.completedCnt > 0) {  // a story that was never told to its end goes on where it stopped
        // Packs of the Battle category keep their groups, so the same draw can be accepted again.
        if (data.questPackCategory != int32_t(SpecialQuestPackCategory::Battle)) pack.gids = pack.rewardIdxs = Empty;
        pack.rewardedGids = pack.rewardedQids = Empty;
    }
    Leave(team, data, dropStoryPoints);
}

Deal SpecialQuestSchemaUtil::Complete(TeamSchema& team, const SpecialQuestPackData& data, const List<int32_t>& dropStoryPoints,
                                      int64_t now) {
    SpecialQuestPackSchema& pack = GetPack(team, data.questPackType);
    Deal deal{AnalyticsActionType::CompleteSpecialQuestPack};
    // Must come before completedCnt is raised: a story's first completion would otherwise find 1
    // there, pass for a repetition and count for no achievement.
    if (!IsPlayedAgain(data, pack)) deal.counts = AchievementEvents::OfSpecialQuestPackCompleted(data.questPackType);
    deal.showsHeroes = true;
    pack.completedCnt = data.CalcCompletedCount(pack) + 1;
    pack.lastFinishTime = now;
    if (data.questPackCategory != int32_t(SpecialQuestPackCategory::Battle))
        pack.gids = pack.rewardIdxs = pack.rewardedGids = pack.rewardedQids = Empty;
    if (SpecialQuestMatrixSchema* matrix = GetMatrix(team, data.questPackType)) {
        // Turns the day over before the entry is added. The other way round, the first call on a
        // new day would wipe the completion just noted.
        matrix->GetTodayCompletes(now);
        matrix->dailyCompletes.push_back(data.questPackType);
    }
    Leave(team, data, dropStoryPoints);
    return deal;
}

// ---- matrices ----

static const SpecialQuestMatrixData* OrFind(const SpecialQuestMatrixData* data, int32_t matrixId) {
    // Must stay below the packs' function of the same name: IsExpired passes it a bare nullptr,
    // which would be ambiguous if both were declared by then.
    const SpecialQuestBalanceData* quests = BalanceManager::GetSpecialQuestBalanceData();
    return data || !quests ? data : quests->FindSpecialQuestMatrixData(matrixId);
}

// The list is emptied lazily, by the first call in a new period, so dailyCompletes shouldn't be
// read directly. Without a row the day can't be told, and the list stays as it is. The reference
// is to the live list.
const List<int32_t>& SpecialQuestMatrixSchema::GetTodayCompletes(int64_t now, const SpecialQuestMatrixData* data) {
    data = OrFind(data, matrixId);
    const int64_t today = data ? PlanSchemaUtil::GetPeriodStart(data->dailyCompletesResetPlan, now) : lastCompletedDay;
    if (today != lastCompletedDay) {
        dailyCompletes = Empty;
        lastCompletedDay = today;
    }
    return dailyCompletes;
}
bool SpecialQuestMatrixSchema::IsMaxLiveAccepts(const SpecialQuestMatrixData* data) const {
    data = OrFind(data, matrixId);
    // A maximum below 1 means no limit.
    return data && data->maxLiveAccepts >= 1 && int32_t(currentAccepts.size()) >= data->maxLiveAccepts;
}
// Not const, because asking may empty yesterday's list. A pack completed twice today stands there
// twice and counts twice.
bool SpecialQuestMatrixSchema::IsMaxDailyCompletes(int64_t now, const SpecialQuestMatrixData* data) {
    data = OrFind(data, matrixId);
    return data && data->maxDailyCompletes >= 1 && int32_t(GetTodayCompletes(now, data).size()) >= data->maxDailyCompletes;
}

// ---- the adventure's world ----

void AdventureSchema::RemoveEntitySchemaById(int32_t entityId) { RemoveRecord(entities, &AdventureCore_EntitySchema::eid, entityId); }
void AdventureSchema::RemoveQuestGroupSchemaById(int32_t groupId) {
    RemoveRecord(questGroups, &AdventureCore_QuestGroupSchema::gid, groupId);
}

void WorldPointSchema::SetRank(int32_t rank, int32_t degree) {
    if (degree < 0) return;
    // The degree is the index, and the list grows to reach it: rank 3 for degree 2 turns an empty
    // list into 0, 0, 3. Negative degrees are ignored.
    if (size_t(degree) >= ranks.size()) ranks.resize(size_t(degree) + 1);
    ranks[size_t(degree)] = rank;
}
void WorldPointSchema::CopyFrom(const WorldPointSchema& from, bool includeType) {
    // Saved first, since the assignment overwrites every field, pointUid among them.
    const int32_t own = type;
    *this = from;
    if (!includeType) type = own;
}

}  // namespace game
