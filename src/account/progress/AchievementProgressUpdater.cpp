/*
 * Applies events to stored achievement progress, and resets, completes and checks it. Progress is
 * a flat list of pairs in ascending order of aid: a number that holds set type and aid, then the
 * count. An update first begins the due periods of the owner's sets, then drops the progress of
 * those that started again, and only then lets each updater rewrite its list through
 * ForEachAchievementDatas, where RuleOf and NewProgress decide what counts. If validation is asked
 * for, a rewritten list is compared with the old one before it is kept.
 */
#include "account/progress/AchievementProgressUpdater.h"

#include <algorithm>

#include "account/economy/AccountEvents.h"
#include "account/economy/RewardMaker.h"
#include "account/guild/GuildApi.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/team/Session.h"
#include "core/Numbers.h"
#include "data/Almanac.h"
#include "data/BalanceManager.h"
#include "data/GotchaRecords.h"
#include "data/GuildRecords.h"
#include "data/PlanRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"

namespace game {

using Updater = AchievementProgressUpdater;
using Param = AchievementProgressUpdaterParam;
using Util = AchievementContSchemaUtil;

Param AchievementProgressUpdaterParamMaker::MakeDefaultParam(int64_t serverTick) { return MakeLoginTeamParam(Team(), serverTick); }
Param AchievementProgressUpdaterParamMaker::MakeLoginTeamParam(const TeamSchema& team, int64_t serverTick) {
    return {.curTeamLevel = team.level, .curServerTick = serverTick};
}

// ---- how an event counts ----

namespace {

using Cond = AchievementCondData;

/// The fields of the condition that must equal the event's first values; the value after them is the amount.
struct Rule {
    // Add sums the amounts up, Raise keeps the highest, and Set takes the newest even if it is
    // lower.
    enum How { Add, Raise, Set } how = Add;
    // Filled from the front, and the first null ends the list. With three fields at most, the
    // amount still has a place among the event's four values.
    int32_t Cond::* fields[3] = {};
};

Rule RuleOf(AchievementType type) {
    using enum AchievementType;
    // The fields must stand in the order of the event's values, as NewProgress compares them by
    // position. A type that isn't listed adds its first value without any condition, unless
    // NewProgress deals with it before it looks at the rule.
    switch (type) {
        case MissionBattleCount:
            return {Rule::Add, {&Cond::missionType}};
        case WorldPointClear:
        case WorldPointPerfectClear:
            return {Rule::Add, {&Cond::areaId, &Cond::order}};
        case MissionClear:
            return {Rule::Add, {&Cond::missionType, &Cond::degree}};
        case MonsterKillCount:
            return {Rule::Add, {&Cond::raceType}};
        case ShopBuyCost:
            return {Rule::Add, {&Cond::costType}};
        case TotalStarInAreaCount:
            return {Rule::Add, {&Cond::areaId}};
        case GainedItemCount:
        case AlchemyCount:
        case CookCount:
            return {Rule::Add, {&Cond::itemType}};
        case PointBuyCount:
            return {Rule::Add, {&Cond::pointType}};
        case MonsterKillCountForActor:
            return {Rule::Add, {&Cond::raceType, &Cond::subRaceType}};
        case WorldBossVictoryCount:
            return {Rule::Add, {&Cond::season, &Cond::degree}};
        case TotalActorGradeCount:
            return {Rule::Add, {&Cond::grade}};
        case ArenaBattleCount:
            return {Rule::Add, {&Cond::arenaGameCategoryType}};
        case NormalFlagPvpVictoryCountForActor:
        case GrandFlagPvpVictoryCountForActor:
            return {Rule::Add, {&Cond::raceType}};
        case SpecialQuestCompleteCount:
            return {Rule::Add, {&Cond::specialQuestPackType}};
        case TotalMissionSetClearCount:
            return {Rule::Add, {&Cond::setType}};
        case TotalActorAwakeningLevelCount:
            return {Rule::Add, {&Cond::level}};
        case TotalActorAttrLevelCount:
            return {Rule::Add, {&Cond::attrType, &Cond::level}};
        case AdventureClearCountForActor:
            return {Rule::Add, {&Cond::raceType, &Cond::areaId, &Cond::order}};
        case MissionClearCountForActor:
            // The degree must stay third: NewProgress looks for it at index 2 to let -1 stand for
            // any degree.
            return {Rule::Add, {&Cond::raceType, &Cond::missionType, &Cond::degree}};
        case ManorDefensePerfectClearCount:
            return {Rule::Add, {&Cond::manorType, &Cond::degree}};
        case TotalFriendCount:
        case GuildMemberWeeklyAchievementScoreAmount:
            return {Rule::Raise};
        case ActorGrade:
        case ActorAwakeningLevel:
            return {Rule::Raise, {&Cond::raceType}};
        case ActorAttrLevel:
            return {Rule::Raise, {&Cond::raceType, &Cond::attrType}};
        case ActorLevel:
        case ActorHiredCount:
            return {Rule::Set, {&Cond::raceType}};
        case TeamLevel:
        case GuildLevel:
            return {Rule::Set};
        default:
            return {};
    }
}

// An unknown gotcha, or one without a range, counts one unit for each draw.
int32_t UnitsPerDraw(int32_t gotchaId) {
    const GotchaData* gotcha = RowOf::Gotcha(gotchaId);
    return gotcha && gotcha->countRange ? gotcha->countRange->y : 1;
}

// Answers the old progress when the event isn't meant for this condition. Nothing is capped here:
// the sum is made in 64 bits and may pass the target, until ForEachAchievementDatas cuts it down.
int64_t NewProgress(const AchievementUpdater& event, const Rule& rule, const Cond& cond, int64_t progress) {
    const int32_t(&values)[4] = event.values;
    switch (event.reqType) {
        case AchievementType::GotchaPick:
            // Ten draws of a gotcha whose range has 3 as its y add 30.
            return cond.gotchaIds.Contains(values[0]) ? progress + int64_t(values[1]) * UnitsPerDraw(values[0]) : progress;
        case AchievementType::BuyAtShopCount:
            return cond.shopTypes.Contains(values[0]) ? progress + values[1] : progress;
        case AchievementType::CompletedAchievementCount:
            return cond.completedAchievementIds.Contains(values[0]) ? progress + 1 : progress;
        case AchievementType::AllPassiveSkillLevelCount:
        case AchievementType::AllActiveSkillLevelCount:
            // values[1] is exclusive and values[2] inclusive, so a level counts only for the step
            // that crosses it. With 3 and 6, a condition of level 5 or 6 gains 1, and one of level
            // 3 gains nothing.
            return progress + (cond.raceType == values[0] && values[1] < cond.level && cond.level <= values[2]);
        default:
            break;
    }
    // Outlives the loop as the index of the amount. For WorldPointClear with the values 2, 5, 1
    // the area must be 2 and the order 5; the null third field ends the loop, and values[2] adds
    // 1.
    size_t at = 0;
    for (; at < std::size(rule.fields) && rule.fields[at]; ++at) {
        const bool anyDegree = event.reqType == AchievementType::MissionClearCountForActor && at == 2 && cond.degree == -1;
        if (!anyDegree && cond.*rule.fields[at] != values[at]) return progress;
    }
    const int64_t value = values[at];
    return rule.how == Rule::Add ? progress + value : rule.how == Rule::Raise ? std::max(progress, value) : value;
}

PlanTimeRangeSchema LastRange(const Ptr<PlanSchema>& plan, int64_t now) { return PlanSchemaUtil::GetLastTimeRangeOfPlan(plan.get(), now); }
// The end is exclusive, so of two ranges that touch, only one holds at any moment.
bool Holds(const PlanTimeRangeSchema& range, int64_t now) { return range.start <= now && now < range.end; }

// The set type, then the reset time as high and low half, then the start time as high and low
// half.
constexpr size_t StateSize = 5;
// Answers the size of the list if the set has no state, and callers test for that. An incomplete
// group at the end is never looked at.
size_t FindState(const List<int32_t>& states, int32_t setType) {
    for (size_t i = 0; i + StateSize <= states.size(); i += StateSize)
        if (states[i] == setType) return i;
    return states.size();
}
// `place` is 1 for the reset time and 3 for the start time. A set without a state has the time 0.
int64_t TimeOf(const List<int32_t>& states, int32_t setType, size_t place) {
    const size_t at = FindState(states, setType);
    return at + StateSize <= states.size() ? Global::MakeLong(states[at + place], states[at + place + 1]) : 0;
}

/// The pairs for which `keep` holds.
template <class Keep>
List<int32_t> Filter(const List<int32_t>& progress, Keep keep) {
    List<int32_t> kept = Empty;
    kept.reserve(progress.size());
    for (size_t i = 0; i + 2 <= progress.size(); i += 2)
        if (keep(progress[i])) kept.insert(kept.end(), {progress[i], progress[i + 1]});
    // The pairs keep their order, on which the merge in ForEachAchievementDatas depends.
    return kept;
}

/// Counts only at its time of the day, and is forgotten afterwards.
bool IsMissedLogin(int32_t highInt, const Param& param) {
    // An aid without data is no missed login, so its progress stays.
    const AchievementData* data = RowOf::Achievement(Util::GetAidFromHighInt(highInt));
    return data && data->type == int32_t(AchievementType::LoginCount) && !Updater::CheckLimit(*data, param);
}

/// Begins the due periods of all sets of the owner; answers the types of the sets that start again.
List<int32_t> BeginPeriods(List<int32_t>& states, const Param& param) {
    List<int32_t> begun = Empty;
    const AchievementBalanceData* achievements = BalanceManager::GetAchievementBalanceData();
    if (!achievements) return begun;
    const int64_t now = param.curServerTick;
    for (const Ptr<AchievementSetData>& set : achievements->achievementSetDatas) {
        // A set without a reset plan never starts again and gets no state here.
        if (set->target != int32_t(param.TargetType) || !set->resetPlan) continue;
        const PlanTimeRangeSchema range = LastRange(set->resetPlan, now);
        // An event's set can start only while its period lasts; an ordinary one takes the last
        // period even if that is over.
        if (set->eventType != int32_t(AchievementSetEventType::None) && !Holds(range, now)) continue;
        // A period that begins earlier than the stored one comes from changed data: the later time stays.
        if (Updater::FindAchievementSetResetTime(states, set->type) >= range.start) continue;

        // The start time outlives a reset: unless the yearly rule below replaces it, a new period
        // keeps the old one. IsOutOfDate measures from it.
        int64_t start = Updater::FindAchievementSetStartTime(states, set->type);
        if (start < set->resetPlan->startDate && Almanac::ComesEachYear(*set->resetPlan))  // last year's, or none
            // Once summer time is over, a season has begun an hour later: whoever joins it at midnight mustn't fall out of it then.
            start = std::max(now, set->dailyEventJoinStartTime + PlanSchemaUtil::OneHour);
        // A set seen for the first time has no stored start, and TimeOf has answered 0 for it.
        if (start == 0) start = now;
        const size_t at = FindState(states, set->type);
        // A new set gets room at the end, an old one is overwritten where it stands. So no set
        // comes twice, as AreValidStates demands.
        if (at == states.size()) states.resize(at + StateSize);
        // The order must fit the places that TimeOf is asked for. The reset time is the beginning
        // of the period and not the present moment, so a second call in the same period finds it
        // equal and skips the set.
        const int32_t state[StateSize] = {set->type, Global::GetHighInt(range.start), Global::GetLowInt(range.start),
                                          Global::GetHighInt(start), Global::GetLowInt(start)};
        std::copy(std::begin(state), std::end(state), states.begin() + ptrdiff_t(at));
        begun.push_back(set->type);
    }
    return begun;
}
List<int32_t> WithoutSets(List<int32_t> progress, const List<int32_t>& setTypes, const Param& param) {
    // Missed logins go with every update, even if no set has started again.
    progress = Updater::UpdateResetLoginCountByTime(progress, param);
    for (const int32_t type : setTypes) progress = Updater::RemoveAchievementsBySetType(progress, type);
    return progress;
}

// ---- what a rewritten list must keep to ----

/// No set comes twice, gets lost, or goes back in time. Those that began anew are noted.
bool AreValidStates(const List<int32_t>& before, const List<int32_t>& after, List<int32_t>& begun) {
    const AchievementBalanceData* achievements = BalanceManager::GetAchievementBalanceData();
    if (after.size() % StateSize != 0) return false;
    // FindState answers the first match, so a set that comes again is found before its own place.
    for (size_t i = 0; i < after.size(); i += StateSize)
        if (FindState(after, after[i]) != i) return false;
    // A set may be missing afterwards only if the data doesn't know it any more.
    for (size_t i = 0; i + StateSize <= before.size(); i += StateSize)
        if (FindState(after, before[i]) == after.size() && achievements &&
            achievements->FindAchievementSetData(AchievementSetType(before[i])))
            return false;
    for (size_t i = 0; i < after.size(); i += StateSize) {
        if (FindState(before, after[i]) == before.size()) continue;
        // A later reset time is the sign of a new period; with an equal one the set has simply
        // gone on.
        const int64_t old = TimeOf(before, after[i], 1), now = TimeOf(after, after[i], 1);
        if (now < old) return false;
        if (now > old) begun.push_back(after[i]);
    }
    return true;
}

/// Only what was to go has gone.
template <class MayGo>
bool IsValidReset(const List<int32_t>& before, const List<int32_t>& after, MayGo mayGo) {
    size_t at = 0;
    for (size_t i = 0; i + 2 <= before.size() && at < after.size(); i += 2) {
        if (mayGo(before[i])) continue;
        if (Util::GetAidFromHighInt(before[i]) != Util::GetAidFromHighInt(after[at])) return false;
        at += 2;
    }
    return at == after.size();
}

/// In order, nothing lost, nothing lowered, and nothing new of another type.
bool IsValidCount(const List<int32_t>& before, const List<int32_t>& after, AchievementType type, int32_t completeAid) {
    // Walks the old list while `i` walks the new one. Both ascend by aid, so one pass is enough.
    size_t at = 0;
    for (size_t i = 0; i < after.size(); i += 2) {
        const int32_t aid = Util::GetAidFromHighInt(after[i]), now = after[i + 1];
        if (i + 2 < after.size() && aid >= Util::GetAidFromHighInt(after[i + 2])) return false;
        const AchievementData* data = RowOf::Achievement(aid);
        // Not the next of the old list, so it must be new. That is allowed for the type being
        // counted, and for the Reward that is being completed.
        if (at + 2 > before.size() || Util::GetAidFromHighInt(before[at]) != aid) {
            const bool isReward = aid == completeAid && data && data->type == int32_t(AchievementType::Reward);
            if (!data || (data->type != int32_t(type) && !isReward)) return false;
            continue;
        }
        const int32_t old = before[at + 1];
        at += 2;
        // Completed is a mark and no count, so it is compared by itself: from 5 to 7 or to
        // Completed is fine, from 5 to 3 is not, and nothing leads back from Completed. Without
        // data the number must stay as it was.
        if (data ? now != Util::Completed && (old == Util::Completed || now < old) : now != old) return false;
    }
    // An old entry that the new list lacks holds `at` back, and so the loss shows here.
    return at >= before.size();
}

}  // namespace

// ---- questions ----

int64_t Updater::FindAchievementSetResetTime(const List<int32_t>& states, int32_t setType) { return TimeOf(states, setType, 1); }
int64_t Updater::FindAchievementSetStartTime(const List<int32_t>& states, int32_t setType) { return TimeOf(states, setType, 3); }

// Every limit must hold. Without limits the answer is yes, and a type not named here is passed
// over.
bool Updater::CheckLimit(const AchievementData& data, const Param& param) {
    for (const Ptr<AchievementLimitData>& limit : data.limits) {
        switch (AchievementLimitType(limit->type)) {
            case AchievementLimitType::TeamLevel:
                if (param.curTeamLevel < limit->teamLevel) return false;
                break;
            case AchievementLimitType::GuildLevel:
                if (param.curGuildLevel < limit->guildLevel) return false;
                break;
            case AchievementLimitType::TimeRange:
                if (!Holds(LastRange(limit->timeRangePlan, param.curServerTick), param.curServerTick)) return false;
                break;
            default:
                break;
        }
    }
    return true;
}

bool Updater::CheckSetLimit(const List<int32_t>& states, const AchievementSetData& set, const Param& param) {
    return !set.IsOutOfDate(states, param.curServerTick);
}
bool AchievementSetData::IsOutOfDate(const List<int32_t>& states, int64_t now) const {
    const int64_t start = Updater::FindAchievementSetStartTime(states, type);
    switch (AchievementSetEventType(eventType)) {
        case AchievementSetEventType::Range: {
            const int64_t period = LastRange(resetPlan, now).start;
            // The stored reset time is led through the plan too, so that periods are compared and
            // not moments.
            const int64_t begun = LastRange(resetPlan, Updater::FindAchievementSetResetTime(states, type)).start;
            // Progress of another period doesn't count, nor does anything once the owner's own
            // time is up: with a start of 1000 and an expiry of 500, 1499 still counts and 1500
            // doesn't.
            return now < period || period != begun || now >= start + rangeEventExpireTimeAfterStart;
        }
        case AchievementSetEventType::Daily:
            // The start time must lie in the join window, with its end exclusive. BeginPeriods
            // gives a state to those who come later as well, but they fail here.
            return start < dailyEventJoinStartTime || start >= dailyEventJoinEndTime || !Holds(LastRange(resetPlan, now), now);
        default:
            return false;
    }
}

int32_t Updater::CheckTargetProgress(int64_t count, const AchievementData& data) {
    // Capped before it is narrowed to 32 bits, so that a huge sum ends at the target and doesn't
    // wrap.
    return int32_t(std::min<int64_t>(count, data.GetTargetProgress()));
}
// Without an entry it answers progress 0 under the set of the data, and leaves the list as it is.
int64_t Updater::GetAchievement(const List<int32_t>& progress, const AchievementData& data) {
    for (size_t i = 0; i + 2 <= progress.size(); i += 2)
        if (Util::GetAidFromHighInt(progress[i]) == data.aid) return Util::MakeAchievementValue(progress[i], progress[i + 1]);
    const AchievementSetData* set = data.GetAchievementSetData();
    return Util::MakeAchievementValue(set ? set->type : 0, data.aid, 0);
}
// Only makes the rewards: whether the achievement may be completed is decided in
// CompleteAchievementById. The list is null for an unknown aid.
List<Ptr<GameResourceData>> Updater::MakeAchievementRewardById(int32_t aid, MersenneTwister& random) {
    const AchievementData* data = RowOf::Achievement(aid);
    return data ? RewardMaker::MakeGameResourcesFromRewardGenDatas(data->rewardGens, nullptr, random) : nullptr;
}

// ---- progress lists ----

bool Updater::ValidateAchievementListTuple(const List<int32_t>& inputSetStates, const List<int32_t>& outputSetStates,
                                           const List<int32_t>& inputProgress, const List<int32_t>& outputProgress,
                                           AchievementType achievementType, int32_t completeAid, AchievementUpdateType updateType,
                                           const List<int32_t>& removeTargetAids, const Param& param) {
    // Filled by AreValidStates, which therefore has to run before the reset branch reads it.
    // Counting and completing pass empty states, so for them there is nothing to find.
    List<int32_t> begun = Empty;
    if (!AreValidStates(inputSetStates, outputSetStates, begun) || outputProgress.size() % 2 != 0) return false;
    if (updateType == AchievementUpdateType::Reset)
        return IsValidReset(inputProgress, outputProgress, [&](int32_t high) {
            return begun.Contains(Util::GetSetTypeFromHighInt(high)) || removeTargetAids.Contains(Util::GetAidFromHighInt(high)) ||
                   IsMissedLogin(high, param);
        });
    if (updateType == AchievementUpdateType::Clear && completeAid != 0) {
        // The mark must really be there, since IsValidCount alone would also accept a list in
        // which nothing has changed.
        const AchievementData* data = RowOf::Achievement(completeAid);
        if (!data || Util::GetProgress(GetAchievement(outputProgress, *data)) != Util::Completed) return false;
    }
    return IsValidCount(inputProgress, outputProgress, achievementType, completeAid);
}

// Merges two lists that ascend by aid, the achievements of the data and the stored progress, into
// a new one. `checker` gets the old progress and answers the new, and is asked only for open
// achievements whose limits hold. If the stored list were out of order, entries would be missed
// and made anew.
List<int32_t> Updater::ForEachAchievementDatas(const List<int32_t>& states, const List<int32_t>& progress, AchievementType type,
                                               const Param& param, const ProgressChecker& checker) {
    const AchievementBalanceData* achievements = BalanceManager::GetAchievementBalanceData();
    if (!achievements) return progress;
    List<int32_t> changed = Empty, completed = Empty;
    changed.reserve(progress.size() + 2);

    size_t at = 0;
    // Takes over what the merge passes by: entries of other types, as in a guild's single list,
    // and those whose data is gone. Entries with progress 0 are dropped.
    const auto copyBelow = [&](int32_t aid) {
        for (; at + 2 <= progress.size() && Util::GetAidFromHighInt(progress[at]) < aid; at += 2)
            if (progress[at + 1] != 0) changed.insert(changed.end(), {progress[at], progress[at + 1]});
    };
    for (const AchievementData* data : achievements->GetCachedSortedAchievementDatas()) {
        // An entry of another type isn't lost: the next copyBelow takes it along.
        if (data->type != int32_t(type) || !data->cond) continue;
        copyBelow(data->aid);
        const bool found = at + 2 <= progress.size() && Util::GetAidFromHighInt(progress[at]) == data->aid;
        const int32_t old = found ? progress[at + 1] : 0;
        const AchievementSetData* set = data->GetAchievementSetData();
        // A stored entry keeps its first number as it is; a new one is built from its set and aid.
        const int32_t high = found ? progress[at] : Util::MakeHighInt(set ? set->type : 0, data->aid);
        if (found) at += 2;

        int32_t now = old;
        const int32_t target = data->GetTargetProgress();
        // Past its target it stands since the target was lowered: it only waits for its reward.
        if (old != Util::Completed && old < target && set && CheckSetLimit(states, *set, param) && CheckLimit(*data, param)) {
            // Keeps the result between 0 and the target. At 8 of 10, an event that adds 5 comes to
            // 13 and is stored as 10, which also puts the aid on the list of completed ones.
            now = std::max(0, CheckTargetProgress(checker(old, *data), *data));
            if (now == target) completed.push_back(data->aid);
        }
        // Progress 0 isn't stored: a missing entry means the same.
        if (now != 0) changed.insert(changed.end(), {high, now});
    }
    // The rest of the list, behind the last achievement of this type.
    copyBelow(INT32_MAX);
    // If the check fails, the old list comes back whole, and no completion is announced.
    if (param.doValidation && !ValidateAchievementListTuple({}, {}, progress, changed, type, 0, AchievementUpdateType::Normal, {}, param))
        return progress;
    // Announced only after the check. The stored value is the target at this point; the mark
    // Completed comes with CompleteAchievementById.
    for (const int32_t aid : completed) onCompleteAchievement(aid);
    return changed;
}

List<int32_t> AchievementUpdater::cmd(const List<int32_t>& states, const List<int32_t>& progress, const Param& param) const {
    const Rule rule = RuleOf(reqType);
    // The condition can be used without a test, as ForEachAchievementDatas skips data that has
    // none.
    return Updater::ForEachAchievementDatas(states, progress, reqType, param, [this, &rule](int32_t current, const AchievementData& data) {
        return NewProgress(*this, rule, *data.cond, current);
    });
}

List<int32_t> Updater::UpdateResetLoginCountByTime(const List<int32_t>& progress, const Param& param) {
    return Filter(progress, [&](int32_t high) { return !IsMissedLogin(high, param); });
}
List<int32_t> Updater::RemoveAchievementsBySetType(const List<int32_t>& progress, int32_t setType) {
    return Filter(progress, [&](int32_t high) { return Util::GetSetTypeFromHighInt(high) != setType; });
}
List<int32_t> Updater::ResetAchievementsByAids(const List<int32_t>& progress, const List<int32_t>& aids, const Param&) {
    return Filter(progress, [&](int32_t high) { return !aids.Contains(Util::GetAidFromHighInt(high)); });
}
void Updater::ResetAchievementsByTime(const List<int32_t>& states, const List<int32_t>& progress, const Param& param,
                                      List<int32_t>& newSetStates, List<int32_t>& newProgress) {
    // Works on a list of its own and writes the results last, because UpdateGuildCmds passes the
    // same lists as input and as output.
    List<int32_t> begun = states;
    const List<int32_t> reset = BeginPeriods(begun, param);
    newProgress = WithoutSets(progress, reset, param);
    newSetStates = std::move(begun);
}

// Marks an achievement as completed and gives no reward itself. A null list means refusal: for an
// unknown aid, one without a set, or one that isn't ready.
List<int32_t> Updater::CompleteAchievementById(int32_t aid, const List<int32_t>& progress, const Param& param) {
    const AchievementData* data = RowOf::Achievement(aid);
    const AchievementSetData* set = data ? data->GetAchievementSetData() : nullptr;
    if (!set) return nullptr;
    List<int32_t> changed = progress;
    size_t at = 0;
    while (at + 2 <= changed.size() && Util::GetAidFromHighInt(changed[at]) < aid) at += 2;
    if (at + 2 <= changed.size() && Util::GetAidFromHighInt(changed[at]) == aid) {
        // The mark can be set only once: a second call finds Completed and is refused.
        if (changed[at + 1] == Util::Completed || changed[at + 1] != data->GetTargetProgress()) return nullptr;
        changed[at + 1] = Util::Completed;
    } else {
        // Rewards of the story and of tutorials are given without anything to count.
        if (set->type != int32_t(AchievementSetType::Reward) && set->type != int32_t(AchievementSetType::TutorialReward)) return nullptr;
        // Inserted where the search stopped, before the first higher aid, so that the list stays
        // in order.
        changed.insert(changed.begin() + ptrdiff_t(at), {Util::MakeHighInt(set->type, aid), Util::Completed});
    }
    const bool isValid = !param.doValidation || ValidateAchievementListTuple({}, {}, progress, changed, AchievementType::None, aid,
                                                                             AchievementUpdateType::Clear, {}, param);
    return isValid ? changed : nullptr;
}

// ---- updates ----

/// What was done in a festival's list of the day and not taken comes by letter. It is one more thing done there all the same.
static void CountForgotten(TeamSchema& team, const List<int32_t>& reset) {
    // Needs the types that BeginPeriods has just answered, and the progress as it was before
    // WithoutSets removes it.
    for (const Ptr<DailyAchievementEventSchema>& event : team.dailyAchievementEvents) {
        const auto* set =
            reset.Contains(event->setType) ? AchievementRows().FindAchievementSetData(AchievementSetType(event->setType)) : nullptr;
        if (!set) continue;
        // Each deed adds 1 at most, however many lists have it waiting.
        for (const Ptr<AchievementData>& deed : set->achievementDatas)
            event->completedCnt += std::ranges::any_of(team.achievementConts,
                                                       [&deed](const auto& cont) { return cont && cont->IsWaitForComplete(deed->aid); });
    }
}

// `param` is taken by value, so that the target type set here doesn't reach the caller.
void Updater::UpdateCmds(TeamSchema& team, const List<AchievementUpdater>& updaters, Param param) {
    onBeginUpdateCmds();
    param.TargetType = AchievementTargetType::Team;
    // Must come before the updaters: what they count belongs to the new period, and would
    // otherwise be thrown away with the old progress.
    const List<int32_t> reset = BeginPeriods(team.achievementSets, param);
    CountForgotten(team, reset);
    // Goes through all lists and not only those of the updaters, since a set can hold achievements
    // of many types.
    for (const Ptr<AchievementContSchema>& cont : team.achievementConts)
        if (cont) cont->achieves = WithoutSets(cont->achieves, reset, param);
    // One after another: two updaters of the same type add up, as the second starts from the list
    // the first has left.
    for (const AchievementUpdater& updater : updaters) {
        const Ptr<AchievementContSchema> cont = GetOrAddCont(team, updater.reqType);
        cont->achieves = updater.cmd(team.achievementSets, cont->achieves, param);
    }
    onEndUpdateCmds();
}
void Updater::UpdateCmd(TeamSchema& team, const AchievementUpdater& updater, const Param& param) { UpdateCmds(team, {updater}, param); }

// A team has one list for each type, made when an event of that type first comes, even if the
// event then changes nothing.
Ptr<AchievementContSchema> Updater::GetOrAddCont(TeamSchema& team, AchievementType type) {
    Ptr<AchievementContSchema> cont = team.FindAchievementCont(int32_t(type));
    if (cont) return cont;
    cont = std::make_shared<AchievementContSchema>();
    cont->teamId = team._id;
    cont->type = int32_t(type);
    cont->achieves = Empty;
    team.achievementConts.push_back(cont);
    return cont;
}

void Updater::UpdateGuildCmds(GuildSchema& guild, const List<AchievementUpdater>& updaters, Param param) {
    onBeginUpdateCmds();
    param.TargetType = AchievementTargetType::Guild;
    // Replaces whatever level the caller has given, and must be set before the reset and the
    // updaters, as CheckLimit reads it in both.
    param.curGuildLevel = GuildApi::GetGuildLevel(guild.accumExp);
    ResetAchievementsByTime(guild.achievementSets, guild.achievements, param, guild.achievementSets, guild.achievements);
    // Unlike a team, a guild keeps all types in one list, so each updater copies the entries of
    // the others along.
    for (const AchievementUpdater& updater : updaters) guild.achievements = updater.cmd(guild.achievementSets, guild.achievements, param);
    onEndUpdateCmds();
}
void Updater::UpdateGuildCmd(GuildSchema& guild, const AchievementUpdater& updater, const Param& param) {
    UpdateGuildCmds(guild, {updater}, param);
}

List<AchievementUpdater> Updater::FromSteps(const List<AchievementStep>& steps) {
    List<AchievementUpdater> updaters = Empty;
    for (const AchievementStep& step : steps) {
        AchievementUpdater updater{step.type, {step.value}};
        // A rule with a field needs the subject before the amount: for MonsterKillCount, subject 7
        // and value 3 become 7, 3. For TotalFriendCount the value stands first and alone. A step
        // has a single subject, so it can't fill a rule with two fields.
        if (RuleOf(step.type).fields[0]) updater = {step.type, {step.subject, step.value}};
        updaters.push_back(updater);
    }
    return updaters;
}

}  // namespace game
