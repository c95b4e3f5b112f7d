/*
 * Counts events of play towards the achievements of a team or a guild. A progress list is flat:
 * pairs of a packed int, holding set type and aid, and the progress, in ascending order of aid. A
 * states list holds five ints for each set, with its type, reset time and start time. UpdateCmds
 * and UpdateGuildCmds first renew sets whose period has changed, then drop the old entries, then
 * let Apply count each event. RuleOf and NewProgress decide what an event is worth, and
 * CompleteAchievementById closes an entry that has reached its target.
 */
#include "progress/AchievementProgressUpdater.h"

#include <algorithm>

#include "core/Numbers.h"
#include "core/PlanSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/GotchaRecords.h"
#include "data/GuildRecords.h"
#include "data/PlanRecords.h"
#include "data/TeamRecords.h"
#include "economy/AccountEvents.h"
#include "guild/GuildApi.h"
#include "progress/AchievementContSchemaUtil.h"
#include "team/Session.h"

namespace game {

using Updater = AchievementProgressUpdater;
using Param = AchievementProgressUpdaterParam;
using Util = AchievementContSchemaUtil;

Param AchievementProgressUpdaterParamMaker::MakeDefaultParam(int64_t serverTick) {
    return MakeLoginTeamParam(Session::Instance().Team(), serverTick);
}
Param AchievementProgressUpdaterParamMaker::MakeLoginTeamParam(const TeamSchema& team, int64_t serverTick) {
    // The guild's level isn't set here; UpdateGuildCmds fills it in from the guild itself.
    return {.curTeamLevel = team.level, .curServerTick = serverTick};
}

// ---- how an event counts ----

namespace {

using Cond = AchievementCondData;

/// The fields of the condition that must equal the event's first values; the value after them is the amount.
struct Rule {
    // Add sums the amounts, Raise keeps the highest one, Set takes the newest.
    enum How { Add, Raise, Set } how = Add;
    // The first null ends the list. With three fields the amount is the fourth value, the last an
    // event has room for.
    int32_t Cond::* fields[3] = {};
};

// The order of the fields must be the order in which events carry their values. For MissionClear
// values[0] is compared with missionType and values[1] with degree, and values[2] is the amount.
Rule RuleOf(AchievementType type) {
    using enum AchievementType;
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
            return {Rule::Add, {&Cond::raceType, &Cond::missionType, &Cond::degree}};
        case ManorDefensePerfectClearCount:
            return {Rule::Add, {&Cond::manorType, &Cond::degree}};
        // A later, smaller count doesn't lower these: after 12 an event with 9 leaves 12.
        case TotalFriendCount:
        case GuildMemberWeeklyAchievementScoreAmount:
            return {Rule::Raise};
        case ActorGrade:
        case ActorAwakeningLevel:
            return {Rule::Raise, {&Cond::raceType}};
        case ActorAttrLevel:
            return {Rule::Raise, {&Cond::raceType, &Cond::attrType}};
        // Set can yield less than before; Apply then leaves the whole list as it was.
        case ActorLevel:
        case ActorHiredCount:
            return {Rule::Set, {&Cond::raceType}};
        case TeamLevel:
        case GuildLevel:
            return {Rule::Set};
        // Adds values[0] without comparing a field. The types that NewProgress handles in its own
        // switch also end up here, but their rule isn't used.
        default:
            return {};
    }
}

// Multiplies a pick into units: three draws with a countRange whose y is 10 count 30. Without the
// row or its range a draw counts 1.
int32_t UnitsPerDraw(int32_t gotchaId) {
    const GotchaBalanceData* gotchas = BalanceManager::GetGotchaBalanceData();
    const GotchaData* gotcha = gotchas ? gotchas->FindGotchaData(gotchaId) : nullptr;
    return gotcha && gotcha->countRange ? gotcha->countRange->y : 1;
}

// Returns `progress` unchanged when the condition doesn't match the event. The result may pass the
// target or fall below the old value; Apply deals with both.
int64_t NewProgress(const AchievementUpdater& event, const Rule& rule, const Cond& cond, int64_t progress) {
    const int32_t(&values)[4] = event.values;
    switch (event.reqType) {
        case AchievementType::GotchaPick:
            return cond.gotchaIds.Contains(values[0]) ? progress + int64_t(values[1]) * UnitsPerDraw(values[0]) : progress;
        case AchievementType::BuyAtShopCount:
            return cond.shopTypes.Contains(values[0]) ? progress + values[1] : progress;
        case AchievementType::CompletedAchievementCount:
            // An achievement counts as one, so no amount is read from the event.
            return cond.completedAchievementIds.Contains(values[0]) ? progress + 1 : progress;
        case AchievementType::AllPassiveSkillLevelCount:
        case AchievementType::AllActiveSkillLevelCount:
            // Adds 1 when the level passes the condition's level in this step. For level 10, a
            // step from 8 to 12 counts, while one from 10 to 12 doesn't, since 10 was reached
            // before.
            return progress + (cond.raceType == values[0] && values[1] < cond.level && cond.level <= values[2]);
        default:
            break;
    }
    size_t at = 0;
    for (; at < std::size(rule.fields) && rule.fields[at]; ++at) {
        // For this type a degree of -1 in the condition accepts any degree; it is the third field,
        // hence index 2.
        const bool anyDegree = event.reqType == AchievementType::MissionClearCountForActor && at == 2 && cond.degree == -1;
        if (!anyDegree && cond.*rule.fields[at] != values[at]) return progress;
    }
    // `at` has stopped after the last compared field, where the amount stands. MonsterKillCount
    // compares values[0], so its amount is values[1].
    const int64_t value = values[at];
    return rule.how == Rule::Add ? progress + value : rule.how == Rule::Raise ? std::max(progress, value) : value;
}

PlanTimeRangeSchema LastRange(const Ptr<PlanSchema>& plan, int64_t now) { return PlanSchemaUtil::GetLastTimeRangeOfPlan(plan.get(), now); }
// The start belongs to the range, the end doesn't, so ranges that adjoin never both hold.
bool Holds(const PlanTimeRangeSchema& range, int64_t now) { return range.start <= now && now < range.end; }

// In order: set type, high and low half of the reset time, high and low half of the start time.
constexpr size_t StateSize = 5;
// Returns the size of the list when the set isn't there; an incomplete record at the end is never
// matched.
size_t FindState(const List<int32_t>& states, int32_t setType) {
    for (size_t i = 0; i + StateSize <= states.size(); i += StateSize)
        if (states[i] == setType) return i;
    return states.size();
}
// `place` is where the time's high half stands within the record: 1 for the reset, 3 for the
// start. A set that isn't stored gives 0.
int64_t TimeOf(const List<int32_t>& states, int32_t setType, size_t place) {
    const size_t at = FindState(states, setType);
    return at + StateSize <= states.size() ? Global::MakeLong(states[at + place], states[at + place + 1]) : 0;
}

/// Keeps the pairs for which `keep` holds.
template <class Keep>
void Filter(List<int32_t>& progress, Keep keep) {
    // Works in place: `kept` never overtakes `i`, so a pair is read before its place is written. A
    // single int left over at the end is cut off.
    size_t kept = 0;
    for (size_t i = 0; i + 2 <= progress.size(); i += 2) {
        if (!keep(progress[i])) continue;
        progress[kept++] = progress[i];
        progress[kept++] = progress[i + 1];
    }
    progress.resize(kept);
}

}  // namespace

// ---- questions ----

int64_t Updater::FindAchievementSetResetTime(const List<int32_t>& states, int32_t setType) { return TimeOf(states, setType, 1); }
int64_t Updater::FindAchievementSetStartTime(const List<int32_t>& states, int32_t setType) { return TimeOf(states, setType, 3); }

// All limits must hold together, so an achievement without limits passes. Null entries and other
// limit types don't restrict anything.
bool Updater::CheckLimit(const AchievementData& data, const Param& param) {
    for (const Ptr<AchievementLimitData>& limit : data.limits) {
        if (!limit) continue;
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

bool Updater::IsOutOfDate(const AchievementSetData& set, const List<int32_t>& states, int64_t now) {
    const int64_t start = FindAchievementSetStartTime(states, set.type);
    switch (AchievementSetEventType(set.eventType)) {
        case AchievementSetEventType::Range: {
            // The stored reset time must lie in the same period of the plan as now; otherwise the
            // state belongs to another period. The set also ends a fixed time after its start:
            // with start 1000 and an expiry of 500 it still counts at 1499 and no longer at 1500.
            const int64_t period = LastRange(set.resetPlan, now).start;
            const int64_t begun = LastRange(set.resetPlan, FindAchievementSetResetTime(states, set.type)).start;
            return now < period || period != begun || now >= start + set.rangeEventExpireTimeAfterStart;
        }
        case AchievementSetEventType::Daily:
            // What decides is when the set was started: that must lie in the join window, whose
            // end is excluded. Besides that, a period of the reset plan must be running now.
            return start < set.dailyEventJoinStartTime || start >= set.dailyEventJoinEndTime || !Holds(LastRange(set.resetPlan, now), now);
        default:
            return false;
    }
}

// ---- progress lists ----

void Updater::Apply(const AchievementUpdater& event, const List<int32_t>& states, List<int32_t>& progress, const Param& param) {
    const AchievementBalanceData* achievements = BalanceManager::GetAchievementBalanceData();
    if (!achievements) return;
    const Rule rule = RuleOf(event.reqType);
    List<int32_t> changed = Empty, completed = Empty;
    changed.reserve(progress.size() + 2);

    // One pass merges two sequences in order of aid: the achievement rows and the old pairs. `at`
    // only moves forward, so a list out of order would have its pairs missed.
    size_t at = 0;
    const auto copyBelow = [&](int32_t aid) {
        // Carries over pairs that this event doesn't touch, such as those of other types in a
        // guild's list. Pairs with progress 0 are dropped on the way.
        for (; at + 2 <= progress.size() && Util::GetAidFromHighInt(progress[at]) < aid; at += 2)
            if (progress[at + 1] != 0) changed.insert(changed.end(), {progress[at], progress[at + 1]});
    };
    for (const AchievementData* data : achievements->GetCachedSortedAchievementDatas()) {
        if (data->type != int32_t(event.reqType) || !data->cond) continue;
        copyBelow(data->aid);
        const bool found = at + 2 <= progress.size() && Util::GetAidFromHighInt(progress[at]) == data->aid;
        const int32_t old = found ? progress[at + 1] : 0;
        const AchievementSetData* set = achievements->FindAchievementSetDataById(data->aid);
        // A known pair keeps its packed int; a new one is packed from the set's type, or 0 when
        // the row belongs to no set.
        const int32_t high = found ? progress[at] : Util::MakeHighInt(set ? set->type : 0, data->aid);
        if (found) at += 2;

        int32_t now = old;
        const int32_t target = data->GetTargetProgress();
        // Past its target it stands since the target was lowered: it only waits for its reward.
        if (old != Util::Completed && old < target && set && !IsOutOfDate(*set, states, param.curServerTick) && CheckLimit(*data, param)) {
            // Stops at the target: with target 10 and old 8, an amount of 5 gives 13 and is stored
            // as 10. Saturated brings the 64-bit result back into 32 bits.
            now = Saturated(std::min<int64_t>(NewProgress(event, rule, *data->cond, old), target));
            // Nothing has been written to `progress` yet, so this event changes none of its
            // achievements and no completion is told.
            if (now < old) return;  // the server refuses such a list as a whole
            // Reported once, since a pair that stands at its target doesn't get here again.
            if (now == target) completed.push_back(data->aid);
        }
        // Achievements without progress take no room in the list.
        if (now != 0) changed.insert(changed.end(), {high, now});
    }
    // The largest int as a bound carries over what lies behind the last row of this type.
    copyBelow(INT32_MAX);

    progress = std::move(changed);
    // Told after the new list is in place, so that listeners find the finished progress there.
    for (const int32_t aid : completed) onCompleteAchievement(aid);
}

// Stores the start of the current period for each set that has entered a new one and returns the
// types of those sets. It leaves the progress alone; the caller must remove the entries of the
// returned types.
List<int32_t> Updater::ResetAchievementSetsByTime(AchievementTargetType target, List<int32_t>& states, const Param& param) {
    List<int32_t> reset = Empty;
    const AchievementBalanceData* achievements = BalanceManager::GetAchievementBalanceData();
    if (!achievements) return reset;
    const int64_t now = param.curServerTick;
    for (const Ptr<AchievementSetData>& set : achievements->achievementSetDatas) {
        if (!set || set->target != int32_t(target) || !set->resetPlan) continue;
        const PlanTimeRangeSchema range = LastRange(set->resetPlan, now);
        // Sets with an event type are renewed only while a period is running. The others go by the
        // plan's last range even when that has ended.
        if (set->eventType != int32_t(AchievementSetEventType::None) && !Holds(range, now)) continue;
        // A period that begins earlier than the stored one comes from changed data: the later time stays.
        if (FindAchievementSetResetTime(states, set->type) >= range.start) continue;

        // The start time survives later resets; a set that is stored for the first time starts
        // now.
        const int64_t known = FindAchievementSetStartTime(states, set->type), start = known != 0 ? known : now;
        const size_t at = FindState(states, set->type);
        // FindState gave the size of the list, so the new record is appended at the end.
        if (at == states.size()) states.resize(at + StateSize);
        // The same layout that TimeOf reads at places 1 and 3.
        const int32_t state[StateSize] = {set->type, Global::GetHighInt(range.start), Global::GetLowInt(range.start),
                                          Global::GetHighInt(start), Global::GetLowInt(start)};
        std::copy(std::begin(state), std::end(state), states.begin() + ptrdiff_t(at));
        reset.push_back(set->type);
    }
    return reset;
}

void Updater::RemoveAchievementsBySetTypes(List<int32_t>& progress, const List<int32_t>& setTypes, const Param& param) {
    const AchievementBalanceData* achievements = BalanceManager::GetAchievementBalanceData();
    Filter(progress, [&](int32_t high) {
        // Everything of a renewed set goes, finished entries included.
        if (setTypes.Contains(Util::GetSetTypeFromHighInt(high))) return false;
        const AchievementData* data = achievements ? achievements->FindAchievementDataById(Util::GetAidFromHighInt(high)) : nullptr;
        // Login counts are also dropped once their limits no longer hold, even if their set wasn't
        // renewed. Entries without a row in the data are kept.
        return !data || data->type != int32_t(AchievementType::LoginCount) || CheckLimit(*data, param);
    });
}

void Updater::ResetAchievementsByAids(List<int32_t>& progress, const List<int32_t>& aids) {
    // Goes by the aid alone, whatever the set or the progress.
    Filter(progress, [&](int32_t high) { return !aids.Contains(Util::GetAidFromHighInt(high)); });
}

bool Updater::CompleteAchievementById(int32_t aid, List<int32_t>& progress) {
    const AchievementBalanceData* achievements = BalanceManager::GetAchievementBalanceData();
    const AchievementData* data = achievements ? achievements->FindAchievementDataById(aid) : nullptr;
    const AchievementSetData* set = achievements ? achievements->FindAchievementSetDataById(aid) : nullptr;
    // Without a row or a set nothing is marked, and the list stays as it is.
    if (!data || !set) return false;
    size_t at = 0;
    while (at + 2 <= progress.size() && Util::GetAidFromHighInt(progress[at]) < aid) at += 2;
    if (at + 2 <= progress.size() && Util::GetAidFromHighInt(progress[at]) == aid) {
        // An entry still short of its target can't be completed.
        if (progress[at + 1] != data->GetTargetProgress()) return false;
        // This value replaces the count, and Apply passes over such an entry from then on.
        progress[at + 1] = Util::Completed;
        return true;
    }
    // Rewards of the story and of tutorials are given without anything to count.
    if (set->type != int32_t(AchievementSetType::Reward) && set->type != int32_t(AchievementSetType::TutorialReward)) return false;
    // Inserted where the search stopped, which keeps the order by aid that this search and Apply
    // depend on.
    progress.insert(progress.begin() + ptrdiff_t(at), {Util::MakeHighInt(set->type, aid), Util::Completed});
    return true;
}

// ---- updates ----

void Updater::UpdateCmds(TeamSchema& team, const List<AchievementUpdater>& updaters, Param param) {
    // This hook and the one at the end enclose the whole batch, so the completions that Apply
    // tells fall between them.
    onBeginUpdateCmds();
    // Done before counting, so that the events below count towards the new period. It also happens
    // when there are no events.
    const List<int32_t> reset = ResetAchievementSetsByTime(AchievementTargetType::Team, team.achievementSets, param);
    // Runs even when no set was renewed, because login counts are checked against their limits
    // there.
    for (const Ptr<AchievementContSchema>& cont : team.achievementConts)
        if (cont) RemoveAchievementsBySetTypes(cont->achieves, reset, param);
    for (const AchievementUpdater& updater : updaters) {
        Ptr<AchievementContSchema> cont = team.FindAchievementCont(int32_t(updater.reqType));
        if (!cont) {
            // A type's first event creates its container, which stays with the team even if
            // nothing is counted.
            cont = std::make_shared<AchievementContSchema>();
            cont->teamId = team._id;
            cont->type = int32_t(updater.reqType);
            cont->achieves = Empty;
            team.achievementConts.push_back(cont);
        }
        // Events are applied one after another, so a later one of the same type builds on the
        // progress of the earlier.
        Apply(updater, team.achievementSets, cont->achieves, param);
    }
    onEndUpdateCmds();
}
void Updater::UpdateCmd(TeamSchema& team, const AchievementUpdater& updater, const Param& param) { UpdateCmds(team, {updater}, param); }

void Updater::UpdateGuildCmds(GuildSchema& guild, const List<AchievementUpdater>& updaters, Param param) {
    onBeginUpdateCmds();
    // Overwrites the caller's guild level in this function's own copy, so that level limits are
    // checked against this guild.
    param.curGuildLevel = GuildApi::GetGuildLevel(guild.accumExp);
    const List<int32_t> reset = ResetAchievementSetsByTime(AchievementTargetType::Guild, guild.achievementSets, param);
    RemoveAchievementsBySetTypes(guild.achievements, reset, param);
    // A guild keeps all types in a single list, whereas a team has a container for each type.
    for (const AchievementUpdater& updater : updaters) Apply(updater, guild.achievementSets, guild.achievements, param);
    onEndUpdateCmds();
}
void Updater::UpdateGuildCmd(GuildSchema& guild, const AchievementUpdater& updater, const Param& param) {
    UpdateGuildCmds(guild, {updater}, param);
}

List<AchievementUpdater> Updater::FromSteps(const List<AchievementStep>& steps) {
    List<AchievementUpdater> updaters = Empty;
    for (const AchievementStep& step : steps) {
        AchievementUpdater updater{step.type, {step.value}};
        // A rule that compares a field needs the subject in front of the amount: a
        // MonsterKillCount step becomes {subject, value}, a TeamLevel step just {value}.
        if (RuleOf(step.type).fields[0]) updater = {step.type, {step.subject, step.value}};
        updaters.push_back(updater);
    }
    return updaters;
}

}  // namespace game
