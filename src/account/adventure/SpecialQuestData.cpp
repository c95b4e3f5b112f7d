/*
 * Answers from the rows of special quests whether a pack can be seen and its conditions are met,
 * and draws the quests and rewards it offers. A pack lets its groups pick quest names and then
 * adds a reward index for each name. The caller hands in the random generator, so a draw depends
 * on its state and on the order of the calls. A matrix arranges packs in rows that take turns by
 * day or week, and a weekly one hides the packs whose row is not active.
 */
#include <algorithm>
#include <numeric>

#include "account/adventure/AdventureQuests.h"
#include "account/economy/GotchaSelector.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "data/AchievementRecords.h"
#include "data/AdventureRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/Rows.h"
#include "data/TeamRecords.h"

// What follows from the rows of special quests alone.

namespace game {

// ---- a pack ----

bool SpecialQuestPackData::IsExpired(int64_t now) const { return !plan || now >= plan->endDate; }

// The expiry test comes first because it also rules out a missing plan, which is used below. The
// start of the time range belongs to it, the end does not.
bool SpecialQuestPackData::IsVisible(const SpecialQuestMatrixData* matrix, int64_t now) const {
    if (IsExpired(now)) return false;
    if (matrix && matrix->matrixType == int32_t(SpecialQuestMatrixType::Weekly) &&
        matrix->GetActiveRow(now) != matrix->GetBelongingRow(questPackType))
        return false;
    const PlanTimeRangeSchema range = PlanSchemaUtil::GetLastTimeRangeOfPlan(plan.get(), now);
    return range.start <= now && now < range.end;
}

// A pack without conditions passes, while a null condition fails it.
bool SpecialQuestPackData::IsAllConditionsSatisfied(const TeamSchema& team) const {
    return std::ranges::all_of(conds, [&](const auto& cond) { return cond && cond->IsSatisfied(team); });
}
bool SpecialQuestPackCondData::IsSatisfied(const TeamSchema& team) const {
    switch (SpecialQuestPackCondType(condType)) {
        case SpecialQuestPackCondType::TeamLevel:
            return team.level >= level;
        case SpecialQuestPackCondType::CompleteQuest:
            return AdventureQuests::Of(team).IsQuestCompleted(questName);
        case SpecialQuestPackCondType::CompleteAchievement: {
            const AchievementData* data = RowOf::Achievement(achievementId);
            const int64_t value = data ? team.FindAchievementValueById(achievementId) : 0;
            // An achievement that merely waits to be completed counts as well; an unknown one does
            // not.
            return data && (AchievementContSchemaUtil::IsWaitComplete(value, *data) || AchievementContSchemaUtil::IsCompleted(value));
        }
        case SpecialQuestPackCondType::TeamActionPoint:
            break;  // there is no such thing any more
    }
    return false;
}

const SpecialQuestRewardData* SpecialQuestPackData::GetQuestStepReward(const String& questName) const {
    return FindRow(questStepRewards, &SpecialQuestRewardData::stepQuestName, questName);
}
int32_t SpecialQuestPackData::CalcCompletedCount(const SpecialQuestPackSchema& pack) const {
    return maxCompleteCount == -1 ? 0 : pack.completedCnt;
}

// Finds the first and last day of one unbroken block, with Sunday as 0. `change` is the first day
// that differs from Sunday, `back` the next one that is like Sunday again. Tuesday to Thursday
// gives change 2 and back 5, so days 2 to 4. Friday to Sunday gives change 1 and back 5, so day 5
// to day 0.
SpecialQuestPackData::WeekDays SpecialQuestPackData::GetContinuousPlanWeekDays() const {
    const List<PlanWeekDay> days = plan ? PlanSchemaUtil::GetAllWeekDaysInTimeRanges(plan->timeRanges) : List<PlanWeekDay>();
    const auto isIn = [&](int day) { return days.Contains(PlanWeekDay(day)); };
    const bool onSunday = isIn(0);
    int change = 1, back;
    while (change < 7 && isIn(change) == onSunday) ++change;
    for (back = change + 1; back < 7 && isIn(back) != onSunday;) ++back;
    // No day differs from Sunday: the plan covers the whole week or names no day, and both give
    // Monday to Sunday.
    if (change == 7) return {PlanWeekDay::Mon, PlanWeekDay::Sun};
    if (onSunday) return {PlanWeekDay(back % 7), PlanWeekDay(change - 1)};  // over the week's end
    return {PlanWeekDay(change), PlanWeekDay(std::min(back, 7) - 1)};
}

// ---- what is drawn for it ----

List<String> SpecialQuestGroupData::PickQuestGroupNames(MersenneTwister& random) const {
    List<String> names = Empty;
    const int32_t count = int32_t(candidates.size());
    if (count == 0) return names;
    // Here the names come in order and `random` is left untouched. The list wraps around: 5 picks
    // from 3 candidates take 0, 1, 2, 0, 1.
    if (pickPolicy != int32_t(SpecialQuestRandomPickPolicy::Random) || pickNum == count) {
        for (int32_t i = 0; i < pickNum; ++i) names.push_back(candidates[size_t(i % count)]->questName);
        return names;
    }
    // Drawing is without return, from a copy of the list. `left` and `chances` must lose the same
    // index, or later draws would name the wrong quest. Once the candidates run out, fewer than
    // pickNum names come back.
    List<Ptr<SpecialQuestCandidateData>> left = candidates;
    List<int32_t> chances = Empty;
    for (const auto& candidate : left) chances.push_back(candidate->chance);
    for (int32_t i = 0; i < pickNum && !left.empty(); ++i) {
        const int32_t drawn = std::max(0, GotchaSelector::SelectIndex(random, chances));  // none has a chance: the first
        names.push_back(left[size_t(drawn)]->questName);
        left.erase(left.begin() + drawn);
        chances.erase(chances.begin() + drawn);
    }
    return names;
}

static List<int32_t> ChancesOf(const List<Ptr<SpecialQuestRewardData>>& rewards) {
    List<int32_t> chances = Empty;
    for (const auto& reward : rewards) chances.push_back(reward->chance);
    return chances;
}

// rewardIdxs runs parallel to questGroupNames, with -1 for no reward. Names are drawn first, then
// their rewards, then the complete reward; another order would give other results from the same
// generator.
SpecialQuestPackData::Picks SpecialQuestPackData::PickQuestGroupNamesAndRewardIdxs(MersenneTwister& random) const {
    Picks picks{Empty, Empty, -1};
    for (const Ptr<SpecialQuestGroupData>& slot : questGroups)
        for (String& name : slot->PickQuestGroupNames(random)) picks.questGroupNames.push_back(std::move(name));

    const List<int32_t> all = ChancesOf(questRewardCandidates);
    const int32_t total = std::accumulate(all.begin(), all.end(), 0);
    List<int32_t> chances = all;
    // `left` is the sum of the chances not yet used up. With chances 3 and 1, drawing index 0
    // leaves 1, drawing index 1 leaves 0, and the third name starts again from the full list.
    int32_t left = total;
    for (size_t i = 0; i < picks.questGroupNames.size(); ++i) {
        int32_t reward = -1;
        if (eachQuestRewardPickPolicy == int32_t(SpecialQuestRandomPickPolicy::Sequential) && !all.empty()) {
            reward = int32_t(i % all.size());
        } else if (total > 0) {  // each once, until all have had their turn
            if (left < 1) {
                chances = all;
                left = total;
            }
            reward = GotchaSelector::SelectIndex(random, chances);
            if (reward >= 0) left -= std::exchange(chances[size_t(reward)], 0);
        }
        picks.rewardIdxs.push_back(reward);
    }
    if (!completeRewardCandidates.empty())
        picks.completeRewardIdx = GotchaSelector::SelectIndex(random, ChancesOf(completeRewardCandidates));
    return picks;
}

// Both times are divided and then cut to 32 bits unsigned, so the sum wraps instead of
// overflowing. Times 5000 and 7000 with type 3 give 5 + 7 + 3 = 15.
int32_t SpecialQuestPackData::GetBattleCategoryRandomSeed(int64_t teamIdTicks, int64_t pickTime, int32_t questPackType) {
    return int32_t(uint32_t(pickTime / 1000) + uint32_t(teamIdTicks / 1000) + uint32_t(questPackType));
}

// ---- a matrix ----

SpecialQuestMatrixData::Place SpecialQuestMatrixData::Find(int32_t questPackType) const {
    // Testing before the decrement lets the unsigned counters run down to 0 and skips empty lists.
    // A pack named in rows 0 and 2 is found in row 2.
    for (size_t row = matrixRows.size(); row-- > 0;)  // the last mention counts
        for (size_t column = matrixRows[row]->questPackTypes.size(); column-- > 0;)
            if (matrixRows[row]->questPackTypes[column] == questPackType) return {int32_t(row), int32_t(column)};
    return {-1, -1};
}

SpecialQuestMatrixData::IndexAndRow SpecialQuestMatrixData::GetActiveIndexAndRow(int64_t now) const {
    const bool isDaily = matrixType == int32_t(SpecialQuestMatrixType::Daily),
               isWeekly = matrixType == int32_t(SpecialQuestMatrixType::Weekly);
    if (matrixEpoch <= 0 || (!isDaily && !isWeekly) || matrixRows.empty()) return {-1, -1};
    // The index counts full periods since the epoch, and the row repeats. With 3 rows, 16 days
    // after the epoch, a daily matrix has index 16 and row 1, a weekly one index 2 and row 2.
    const auto index = int32_t((now - matrixEpoch) / (isDaily ? PlanSchemaUtil::OneDay : 7 * PlanSchemaUtil::OneDay));
    return {index, index % int32_t(matrixRows.size())};
}

// Matrices other than CategoryBattle have no pick time and give 0.
int64_t SpecialQuestMatrixData::GetTodayPickTime(int64_t now) const {
    return matrixId == int32_t(SpecialQuestMatrixId::CategoryBattle) ? PlanSchemaUtil::GetPeriodStart(dailyQuestFilterResetPlan, now) : 0;
}

}  // namespace game
