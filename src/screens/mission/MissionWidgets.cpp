/*
 * Fills the widgets that show a mission, one degree of it or a set of missions, and sorts lists of
 * missions. Each refresh returns at once without a source; otherwise it sets the pictures and
 * objects and then answers, through callbacks, the values and conditions a layout asks for. A
 * mission's state is worked out anew on each refresh and picks the one state block to show. The
 * setters for remaining times go by the state they are meant for instead, whichever block is
 * showing.
 */
#include "screens/mission/MissionWidgets.h"

#include <bit>

#include "account/adventure/MissionSchemaUtil.h"
#include "account/modes/StageDescTool.h"
#include "account/modes/StageRank.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SceneTables.h"
#include "data/tables/SoundTables.h"
#include "data/tables/TextureTables.h"
#include "engine/base/Sort.h"
#include "engine/object/MayLack.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "screens/mission/StartMissionBattleUtil.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UILoader.h"
#include "ui/UISpawnPool.h"
#include "ui/resource/OwnLook.h"

namespace game {

RECORD_ENUM_NAMED(UIDegreeInfo::FxMethod, "FxMethod", None, PlaySequence, PlaySound, ActivateStateLock, ActivateStateUnlock)
RECORD_IN(UIDegreeInfo, FxVarying, method, targets, enabled, startTime, duration, fxSequencePath, soundType)
MEMBERS(UIDegreeInfo, stateLocked, stateUnlocked, stateCleared, stateNotCleared, starNull, starSilver, starGold, frontFxVarying,
        labelFormatters)
MAY_LACK(UIDegreeInfo)
MEMBERS(UIDegreeListElem)
MEMBERS(UIDegreeList)

RECORD_IN(UIMissionInfo, StateContext, state, objState, textureIcon, labelRemainedTime, barRemainedTime)
MAY_LACK(UIMissionInfo.StateContext, labelRemainedTime)
MEMBERS(UIMissionInfo, stateContexts, textureHost, textureMission, spriteMissionRewardIcon, labelMissionRewardDesc, labelFormatters,
        switchers)
MAY_LACK(UIMissionInfo, stateContexts, textureHost, textureMission, labelMissionRewardDesc)
MEMBERS(UIMissionListElem, labelNumber)
MAY_LACK(UIMissionListElem, labelNumber)
MEMBERS(UIMissionList)

MEMBERS(UIMissionSetInfo, labelFormatters, switchers)

// ---- a degree ----

void UIDegreeInfo::OnRefresh() {
    if (!Source()) return;
    const UIDegreeInfoSource& degree = *Source();
    // Comes before the lock is set: a delayed step left over from the previous showing could
    // otherwise switch the lock of the new degree.
    StopEffects();
    ShowLock(degree.locked);
    Show(stateCleared, degree.cleared);
    Show(stateNotCleared, !degree.cleared);
    // Without stage data no star shows at all. With it exactly one does: rank 0 gives the empty
    // star, the perfect rank gold and any other rank silver. Were the perfect rank 3, rank 2 would
    // be silver.
    const bool isPerfect = degree.stageData && degree.rank == StageRank::GetPerfectRank(*degree.stageData);
    Show(starNull, degree.stageData && degree.rank == 0);
    Show(starGold, degree.stageData && degree.rank != 0 && isPerfect);
    Show(starSilver, degree.stageData && degree.rank != 0 && !isPerfect);
    ProcessLabelFormatters(labelFormatters, [&](LabelFormatterValueType value) {
        using enum LabelFormatterValueType;
        // Degrees count from 0 in the data and from 1 on the screen, so degree 4 reads 5.
        return value == Name ? FormatValue(degree.name) : value == Desc ? FormatValue(degree.desc) : FormatValue(degree.degree + 1);
    }, [](LabelFormatterConditionType condition) { return condition == LabelFormatterConditionType::Always; });
}

// Touches only the two objects, not the source. An effect can thus show a degree as locked and
// then open it, while the next refresh goes back to what the source says.
void UIDegreeInfo::ShowLock(bool locked) {
    Show(stateLocked, locked);
    Show(stateUnlocked, !locked);
}

void UIDegreeInfo::PlayFrontEffect() {
    for (const auto& step : frontFxVarying) {
        if (!step || !step->enabled) continue;
        if (step->startTime <= 0) Play(*step);
        else GetWorld().GetTweens().After(this, step->startTime, [this, step] { Play(*step); });
    }
}

void UIDegreeInfo::Play(const FxVarying& step) {
    switch (step.method) {
        case FxMethod::PlaySequence: {
            // Without a first target, or when nothing could be spawned, the step ends here and the
            // other steps still run.
            GameObject* at = step.targets.empty() ? nullptr : step.targets[0].Get();
            GameObject* effect = at ? UISpawnPool::Spawn(UILoader::LoadPrefab(step.fxSequencePath), at) : nullptr;
            if (!effect) return;
            // Listed as well as timed, because StopEffects cancels the timer that would have
            // despawned the effect and then has only this list to find it by.
            running.push_back(effect);
            GetWorld().GetTweens().After(this, step.duration, [effect = Ref<GameObject>(effect)] { UISpawnPool::Despawn(effect.Get()); });
            return;
        }
        case FxMethod::PlaySound:
            // Not entered in running, so StopEffects does not cut a sound short.
            return UISoundTable::PlaySound(UISoundType(step.soundType));
        case FxMethod::ActivateStateLock:
            return ShowLock(true);
        case FxMethod::ActivateStateUnlock:
            return ShowLock(false);
        case FxMethod::None:
            return;
    }
}

// Runs before each refresh with a source and when the widget is disabled. Timers are cancelled
// first, which drops both the steps still waiting and the pending despawns; the effects themselves
// are then despawned from the list.
void UIDegreeInfo::StopEffects() {
    GetWorld().GetTweens().CancelAllOf(this);
    for (const auto& effect : running)
        if (effect) UISpawnPool::Despawn(effect.Get());
    running.clear();
}

// ---- a mission ----

void UIMissionInfo::RefreshState() { _state = MissionUtil::GetMissionState(*Source()); }

// The first context with the state wins. Null means that the layout has no block for it, and the
// callers then leave the display alone.
const UIMissionInfo::StateContext* UIMissionInfo::ContextOf(MissionState state) const {
    for (const auto& context : stateContexts)
        if (context && context->state == state) return context.get();
    return nullptr;
}
// The key names a localised text with a place for the time. A missing block or label is passed
// over, so callers need not know what the layout has.
void UIMissionInfo::SetTime(MissionState state, const char* key, const String& text) {
    if (const StateContext* context = ContextOf(state); context && context->labelRemainedTime)
        context->labelRemainedTime->SetText(Format(Localizer::LT(key), text));
}
// SetTime writes a single label and leaves the others as they are; this empties those of all
// states, so no old time comes back with a change of state.
void UIMissionInfo::ClearRemainedTimes() {
    for (const auto& context : stateContexts)
        if (context) Write(context->labelRemainedTime, Empty);
}
// The bar shows the share that is left: 900 of 3600 gives 0.25. A total of 0 or less gives an
// empty bar instead of a division by zero.
void UIMissionInfo::SetRemainedTimeForCloseProgressBar(int64_t total, int64_t remained) {
    if (const StateContext* context = ContextOf(MissionState::Open); context && context->barRemainedTime)
        context->barRemainedTime->Set(total > 0 ? float(double(remained) / double(total)) : 0);
}

void UIMissionInfo::OnRefresh() {
    if (!Source()) return;
    const auto type = MissionType(Source()->type);
    // Has to precede the choice of the block below, which goes by the stored state.
    RefreshState();
    // Every block is hidden before the right one is shown. After a change of state no old block
    // remains, and an object shared by two states still ends up visible.
    for (const auto& context : stateContexts) {
        if (!context) continue;
        Show(context->objState, false);
        if (context->textureIcon) context->textureIcon->SetPicture(MissionTypeTextureTable::Instance().GetTexture(Source()->type));
    }
    if (const StateContext* context = ContextOf(_state)) Show(context->objState, true);
    if (textureMission) textureMission->SetPicture(MissionTypeTextureTable::Instance().GetTexture(Source()->type));
    if (textureHost)
        if (const MissionModelConfig* host = MissionModelTable::Instance().GetConfig(Source()->type))
            textureHost->SetPicture(OwnLook::Face(host->modelViewerRaceType));
    if (spriteMissionRewardIcon) spriteMissionRewardIcon->SetSprite(MissionDescTool::BuildMissionRewardIconName(type));
    Write(labelMissionRewardDesc, MissionDescTool::BuildMissionRewardDesc(type));
    const auto holds = [this](LabelFormatterConditionType condition) { return Holds(condition); };
    AnswerLayout([this](LabelFormatterValueType value) { return ValueOf(value); }, holds);
}

// 0 when the mission's data, the stage of the degree or its break-into data is missing, so callers
// can treat 0 as "not offered".
static int32_t BreakIntoCount(const MissionData* data, int32_t degree) {
    const StageData* stage = data ? RowOf::Stage(data->GetStageIdByDegree(degree)) : nullptr;
    return stage && stage->breakIntoData ? stage->breakIntoData->maxCount : 0;
}

// Needs a source; OnRefresh has checked it before the layout asks. Without a data row the counts
// and costs read from it become 0 and the unlock text stays empty.
FormatValue UIMissionInfo::ValueOf(LabelFormatterValueType value) const {
    using enum LabelFormatterValueType;
    const MissionSchema& mission = *Source();
    const auto type = MissionType(mission.type);
    const MissionData* data = MissionUtil::DataOf(mission);
    const int32_t most = data ? data->maxBattleCnt : 0;
    // A function rather than a value, so the count is worked out only for the cases that need it.
    const auto left = [&] { return TeamSchema::GetRemainedMissionBattleCnt(mission, Now(), false); };
    switch (value) {
        case Name:
            return StageDescTool::BuildMissionName(type);
        case Desc:
            return StageDescTool::BuildMissionDesc(type);
        case DescShort:
            return StageDescTool::BuildMissionDescShort(type);
        case RemainedBattleCnt:
            return left();
        case MaxBattleCnt:
            return most;
        case CurBattleCnt:
            // Battles already used: with 5 allowed and 2 left this is 3.
            return most - left();
        case RemainedWaitTime:
            return TimeFormatter::GetRemainTimeString(mission.GetRemainedTime());
        case UnlockDesc:
            // Events get no text here. Advent missions have a wording of their own, and the
            // remaining sets share the normal one.
            if (!data || MissionSetType(data->setType) == MissionSetType::Event) return {};
            return MissionSetType(data->setType) == MissionSetType::Advent ? StageDescTool::BuildAdventMissionLockedDesc(data->questName)
                                                                           : StageDescTool::BuildNormalMissionLockedDesc(data->questName);
        case EnergyCost:
            return data ? data->GetEnergyCostByDegree(mission.degree) : 0;
        case BreakIntoCount:
            // Qualified because using enum brings in an enumerator of the same name, which would
            // hide the function.
            return game::BreakIntoCount(data, mission.degree);
        case CurDegree:
            // mission.degree is the highest degree open, so the one before it is named: with 3
            // open, index 2 is passed.
            return StageDescTool::BuildMissionDegree(type, mission.degree - 1);
        case None:
            break;
    }
    return {};
}

/// Nobody needs to be told the hours of a mission that never closes.
static bool IsAlwaysOpen(const PlanSchema* plan) {
    // No plan is not taken as open. A plan with both dates set is limited, whatever its hours.
    if (!plan || (plan->startDate > 0 && plan->endDate > 0)) return false;
    const auto repeat = PlanRepeatType(plan->repeatType);
    // A value outside Daily to Hourly means no repetition, hence no closing hours. Of those
    // inside, only Daily can still turn out to be open all the time.
    if (repeat < PlanRepeatType::Daily || repeat > PlanRepeatType::Hourly) return true;
    if (repeat != PlanRepeatType::Daily) return false;
    // Only the first range is looked at. One from 0 to OneDay counts as open throughout; one that
    // starts at 1 does not.
    return plan->timeRanges.empty() || (plan->timeRanges[0]->start == 0 && plan->timeRanges[0]->end >= PlanSchemaUtil::OneDay);
}

bool UIMissionInfo::Holds(LabelFormatterConditionType condition) const {
    using enum LabelFormatterConditionType;
    const MissionSchema& mission = *Source();
    const MissionData* data = MissionUtil::DataOf(mission);
    const int64_t now = Now();
    switch (condition) {
        case Always:
            return true;
        case CanEnter:
            // Asks for at least one battle left, which GetMissionState does not: a mission that is
            // used up can be Open and still fail here.
            return data && !MissionSchemaUtil::IsMissionLocked(MissionType(mission.type), Team()) &&
                   !mission.IsWaitForPlayableTimeRange(now) && StartMissionBattleUtil::CheckRemainedMissionBattleCnt(1, mission) &&
                   mission.GetRemainedTime() <= 0;
        case IsLock:
            return MissionSchemaUtil::IsMissionLocked(MissionType(mission.type), Team());
        case HasRemainedTime:
            // Outside the playable hours a running cool time is not reported, because the wait for
            // the hours comes first.
            return !mission.IsWaitForPlayableTimeRange(now) && mission.GetRemainedTime() > 0;
        case HasBreakIntoCount:
            return BreakIntoCount(data, mission.degree) > 0;
        case IfIsAlwaysOpened:
            return data && IsAlwaysOpen(data->plan.get());
        case ClearedFirstLevel:
            // Goes by the highest degree open, not by the ranks reached.
            return mission.degree > 0;
    }
    return false;
}

void UIMissionSetInfo::OnRefresh() {
    if (!Source()) return;
    const MissionSetData* data = StageRows().FindMissionSetData(MissionSetType(Source()->setType));
    const auto holds = [](LabelFormatterConditionType condition) { return condition == LabelFormatterConditionType::Always; };
    ProcessLabelFormatters(labelFormatters, [&](LabelFormatterValueType value) -> FormatValue {
        if (value == LabelFormatterValueType::RemainedBattleCnt) return TeamSchema::GetRemainedMissionSetBattleCnt(*Source(), Now());
        // The maximum comes from the set's data row and is 0 without one; the remaining count
        // above is asked of the team and needs no row.
        if (value == LabelFormatterValueType::MaxBattleCnt) return data ? data->maxSetBattleCnt : 0;
        return {};
    }, holds);
    ProcessSwitchers(switchers, holds);
}

// ---- orders ----

namespace {

/// Open ones first. 0: they are alike.
int OpenFirst(const MissionData* a, const MissionData* b, int64_t now) {
    // Negative puts a first: with a open and b closed it is 0 - 1 = -1. A mission without a data
    // row counts as closed.
    return int(b && b->IsActiveMission(now)) - int(a && a->IsActiveMission(now));
}
// Gives -1, 0 or 1. Subtracting the times and narrowing the result to int could overflow and turn
// the order round.
int Compare(int64_t a, int64_t b) { return int(a > b) - int(a < b); }

/// The sooner it closes, or opens.
int NextChangeFirst(const MissionData* a, const MissionData* b, int64_t now) {
    if (!a || !b) return 0;
    // Testing a alone is enough, since this is asked only after OpenFirst has found both open or
    // both closed. Open ones compare by their end, closed ones by their next start.
    if (a->IsActiveMission(now))
        return Compare(PlanSchemaUtil::GetLastTimeRangeOfPlan(a->plan.get(), now).end,
                       PlanSchemaUtil::GetLastTimeRangeOfPlan(b->plan.get(), now).end);
    return Compare(PlanSchemaUtil::GetNextTimeRangeOfPlan(a->plan.get(), now).start,
                   PlanSchemaUtil::GetNextTimeRangeOfPlan(b->plan.get(), now).start);
}

}  // namespace

void UIMissionListSorter::AdventMissionSorter(List<Ptr<MissionSchema>>& missions) {
    // The time is taken once for the whole sort. If each comparison read the clock, a mission
    // opening meanwhile could make the order contradict itself.
    Sort(missions, [now = Now()](const auto& a, const auto& b) {
        const MissionData *first = MissionUtil::DataOf(*a), *second = MissionUtil::DataOf(*b);
        int order = OpenFirst(first, second, now);
        if (order == 0) order = NextChangeFirst(first, second, now);
        // The type settles what is still equal, so the list does not change its order from one
        // refresh to the next.
        return order != 0 ? order < 0 : a->type < b->type;
    });
}
void UIMissionListSorter::EventMissionSorter(List<Ptr<MissionSchema>>& missions) {
    Sort(missions, [now = Now()](const auto& a, const auto& b) {
        // Unlike the advent order, closing and opening times play no part: events that are alike
        // open or closed go by type.
        const int order = OpenFirst(MissionUtil::DataOf(*a), MissionUtil::DataOf(*b), now);
        return order != 0 ? order < 0 : a->type < b->type;
    });
}

// Expects a number from 1, as the index is one less: 1 gives I, 12 gives XII, and from 13 on plain
// digits are written.
void UIMissionListElem::SetNumber(int32_t number) {
    static constexpr const char* Roman[] = {"I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X", "XI", "XII"};
    Write(labelNumber, number <= int32_t(std::size(Roman)) ? String(Roman[number - 1]) : Format("{0}", number));
}

}  // namespace game
