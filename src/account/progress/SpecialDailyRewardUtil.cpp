/*
 * Runs attendance events, from choosing those a player gets to handing out each day's reward. A
 * record holds the start time, the number of rewards taken and the period of the last one; the
 * event's row supplies the rewards and the time allowed. CanGetTodayReward tests what Process
 * tests again before it moves the record on. New events are picked by time, condition and group,
 * and then thinned out to one for each group.
 */
#include "account/progress/SpecialDailyRewardUtil.h"

#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/PlanSchemaUtil.h"

namespace game {

using Util = SpecialDailyRewardUtil;

namespace {

// Marks an event that belongs to no group. Such events don't exclude one another.
constexpr int32_t NoGroup = -1;

const SpecialDailyRewardData* Find(int32_t type) { return SpecialDailyRewardRows().FindSpecialDailyRewardData(type); }

}  // namespace

// ---- rows ----

bool SpecialDailyRewardData::ContainsMultiReward() const {
    for (const auto& day : rewards)
        if (day.size() > 1) return true;
    return false;
}
List<Ptr<RewardGenData>> SpecialDailyRewardData::FindRewardGenDatas(int32_t idx) const { return rewards.ValueAt(idx); }

List<Ptr<RewardGenData>> SpecialDailyRewardData::Process(const Ptr<PlanSchema>& dailyRewardPlan, int64_t startTime, int32_t& cnt,
                                                         int64_t& lastTime, int64_t now) const {
    // Everything is measured against the start of the current period, and that start is also what
    // gets stored. A second try in the same period therefore finds `lastTime` equal to `today` and
    // gets nothing.
    const int64_t today = PlanSchemaUtil::GetPeriodStart(dailyRewardPlan, now);
    if (now >= startTime + expireTimeAfterStart || lastTime >= today || cnt >= std::ssize(rewards)) return nullptr;
    lastTime = today;
    // The old count is the index and the new one is stored: at 2 the third entry is given and 3
    // remains. Days missed cost no reward, since the count moves only when one is taken.
    return FindRewardGenDatas(cnt++);
}

// ---- a player's events ----

bool Util::IsExpired(const SpecialDailyRewardSchema& record, int64_t now) {
    const SpecialDailyRewardData* data = Find(record.type);
    // An unknown type counts as expired. CanGetTodayReward relies on this when it uses the row
    // that it finds without a check of its own.
    return !data || now >= record.startTime + data->expireTimeAfterStart;
}
bool Util::CanGetTodayReward(const SpecialDailyRewardSchema* record, int64_t now) {
    return record && !IsExpired(*record, now) &&
           record->lastTime < PlanSchemaUtil::GetPeriodStart(SpecialDailyRewardRows().dailyRewardPlan, now) &&
           record->cnt < std::ssize(Find(record->type)->rewards);
}
bool Util::IsCompleteAllReward(const SpecialDailyRewardSchema* record) {
    const SpecialDailyRewardData* data = record ? Find(record->type) : nullptr;
    return data && record->cnt >= std::ssize(data->rewards);
}
Deal Util::TakeToday(SpecialDailyRewardSchema& record, int64_t now) {
    // Called for its changes to `cnt` and `lastTime`, which it gets by reference; the list it
    // returns isn't used. The record's type must be one that the data know.
    Find(record.type)->Process(SpecialDailyRewardRows().dailyRewardPlan, record.startTime, record.cnt, record.lastTime, now);
    return {.cause = AnalyticsActionType::ReceiveSpecialDailyReward, .showsHeroes = true};
}
bool Util::IsLatestTimeInToday(const SpecialDailyRewardSchema& record) {
    // Compares dates on the server's wall clock, whereas CanGetTodayReward goes by the reset plan.
    // The two need not change over at the same moment.
    const auto day = [](const DateTime& time) { return FloorDiv(time.WallMs(), PlanSchemaUtil::OneDay); };
    return day(TimeUtil::GetServerDateTime(record.lastTime)) == day(TimeUtil::GetCurrentServerDateTime());
}

// ---- who gets one ----

bool Util::IsWelcome(const SpecialDailyRewardData& data) {
    using enum SpecialDailyRewardCondType;
    const auto cond = SpecialDailyRewardCondType(data.condData ? data.condData->condType : 0);
    return cond == GreaterThanNDaysSinceLastLoginDate || cond == GreaterThanNDaysSinceLastLoginDateAndTeamLevelGte;
}
bool Util::CheckCondition(const SpecialDailyRewardCondData& cond, int64_t teamCreatedAt, int32_t teamLevel, int64_t deltaLoginTime,
                          int64_t /*now*/) {
    // The start belongs to the range and the end doesn't, so ranges that follow on one another
    // share no team.
    const bool isCreatedThen = cond.startDateTime <= teamCreatedAt && teamCreatedAt < cond.endDateTime;
    // Being away for exactly the asked time is enough: with 7 days, the condition holds from 7
    // times OneDay on.
    const bool wasAway = deltaLoginTime >= cond.days * PlanSchemaUtil::OneDay;
    switch (SpecialDailyRewardCondType(cond.condType)) {
        case SpecialDailyRewardCondType::None:
            return true;
        case SpecialDailyRewardCondType::TeamCreatedInTimeRange:
            return isCreatedThen;
        case SpecialDailyRewardCondType::GreaterThanNDaysSinceLastLoginDate:
            return wasAway;
        case SpecialDailyRewardCondType::TeamCreatedInTimeRangeOrTeamLevelLte:
            return isCreatedThen || teamLevel <= cond.level;
        case SpecialDailyRewardCondType::GreaterThanNDaysSinceLastLoginDateAndTeamLevelGte:
            return wasAway && teamLevel >= cond.level;
    }
    // Reached when the number in the data matches none of the cases; such an event isn't given to
    // anybody.
    return false;
}

List<const SpecialDailyRewardData*> Util::GetCreatableSpecialDailyRewardDatas(const List<int32_t>& existsEventTypes, int64_t teamCreatedAt,
                                                                              int32_t teamLevel, int64_t deltaLoginTime, int64_t now) {
    List<const SpecialDailyRewardData*> found = Empty;
    List<int32_t> takenGroups = Empty;
    // An event the player already has closes its whole group to him. Ungrouped ones must stay out
    // of this list, or a single one would shut out all the others without a group.
    for (const int32_t type : existsEventTypes)
        if (const SpecialDailyRewardData* own = Find(type); own && own->groupsIdx != NoGroup) takenGroups.push_back(own->groupsIdx);

    for (const Ptr<SpecialDailyRewardData>& row : SpecialDailyRewardRows().specialDailyRewardDatas)
        if (!existsEventTypes.Contains(row->type) && !takenGroups.Contains(row->groupsIdx) && row->IsInTimeRange(now) &&
            (!row->condData || CheckCondition(*row->condData, teamCreatedAt, teamLevel, deltaLoginTime, now)))
            found.push_back(row.get());

    // A full copy is needed because erase_if shifts the elements of `found` while it works, and
    // each row has to be compared with all candidates, also those already dropped.
    const List<const SpecialDailyRewardData*> all = found;
    std::erase_if(found, [&all](const SpecialDailyRewardData* row) {  // of a group the preferred one stays, the first of equal ones
        bool isBehind = false;
        for (const SpecialDailyRewardData* other : all) {
            // Turns true once the loop has passed the row itself, so an equal rival counts only if
            // it stands earlier. In a group with A at 2, B at 1 and C at 1, A loses to B by
            // number, C loses to B by place, and B stays.
            if (other == row) isBehind = true;
            else if (row->groupsIdx != NoGroup && other->groupsIdx == row->groupsIdx &&
                     (other->inGroupIdx < row->inGroupIdx || (other->inGroupIdx == row->inGroupIdx && !isBehind)))
                return true;
        }
        return false;
    });
    return found;
}

}  // namespace game
