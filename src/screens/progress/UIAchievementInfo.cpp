/*
 * Draws one achievement, lets the player take its reward or go where it is done, and decides which
 * achievements a list shows and in which order. A source carries one packed value, from which the
 * id, the progress and the state are read, and looks up its row when first asked. Filters have to
 * come before sorting: they drop sources that are null or have no row, and the sorters rely on
 * that. The value is a snapshot, so it is read again after a reward has been taken.
 */
#include "screens/progress/UIAchievementInfo.h"

#include <algorithm>

#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/AchievementDescTool.h"
#include "account/progress/AchievementUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/object/MayLack.h"
#include "engine/ui/UIProgressBar.h"
#include "screens/menu/UIQuickWays.h"
#include "screens/progress/CompleteAchievementSequence.h"
#include "screens/progress/DeedWays.h"
#include "screens/progress/UIAchievementLocationInfo.h"
#include "showcase/UIEffectTexture.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

MEMBERS(UIAchievementInfo, listReward, infoMainReward, barProgress, locationInfo, glowEffect, labelFormatters, switchers)
MAY_LACK(UIAchievementInfo)
METHODS(UIAchievementInfo, OnCompleteAchievement, NotifyNotComplete, GoThere)
MEMBERS(UIAchievementListElem)
MEMBERS(UIAchievementList)

using Util = AchievementContSchemaUtil;

Ptr<UIAchievementInfoSource> UIAchievementInfoSource::OfTeam(const AchievementData& data) {
    const auto source = std::make_shared<UIAchievementInfoSource>();
    source->achievement = AchievementUtil::ValueOf(Team(), data);
    return source;
}
const AchievementData* UIAchievementInfoSource::CachedAchievementData() const {
    // The row is kept for good, so `achievement` may change its progress or state but not its id.
    // An id without a row is looked up again on each call.
    if (!_cachedAchievementData) _cachedAchievementData = RowOf::Achievement(Util::GetAid(achievement));
    return _cachedAchievementData;
}

// ---- one achievement ----

/// A house is founded at level 1: only what it rises to is counted.
static int32_t FirstStep(const AchievementData& data) { return data.type == int32_t(AchievementType::GuildLevel) ? 1 : 0; }

void UIAchievementInfo::OnRefresh() {
    const AchievementData* data = Source() && Source()->achievement != 0 ? Source()->CachedAchievementData() : nullptr;
    if (!data) return;
    const int64_t achievement = Source()->achievement;
    // A completed one shows its full target whatever progress its value holds. Otherwise a house
    // level never shows less than 1: with 0 stored and a target of 5 it reads 1 of 5, and the bar
    // stands at 0.2.
    const int32_t target = data->GetTargetProgress(),
                  progress = Util::IsCompleted(achievement) ? target : std::max(Util::GetProgress(achievement), FirstStep(*data));
    const bool isWaiting = Util::IsWaitComplete(achievement, *data);

    if (listReward) listReward->SetSourceList(data->rewardGens).Renew();
    if (infoMainReward) infoMainReward->SetSource(data->rewardGens.ValueAt(0));
    // Without a target the bar is full, which also avoids dividing by zero.
    if (barProgress) barProgress->Set(target > 0 ? float(progress) / float(target) : 1);
    if (locationInfo) locationInfo->SetSource(UIAchievementLocationInfoSource::FindLocation(*data));
    // Hidden explicitly, or the glow would remain when the reward is taken or another achievement
    // is shown here.
    if (glowEffect) {
        if (isWaiting) glowEffect->Spawn("glow");
        else glowEffect->Hide();
    }

    const auto valueOf = [&](LabelFormatterValueType value) -> FormatValue {
        switch (value) {
            case LabelFormatterValueType::None:
                break;
            case LabelFormatterValueType::Name:
                return AchievementDescTool::BuildName(data->aid);
            case LabelFormatterValueType::Desc:
                return AchievementDescTool::BuildDesc(data->aid);
            case LabelFormatterValueType::CurProgress:
                return FormatValue(progress).Text("N0");
            case LabelFormatterValueType::TargetProgress:
                return FormatValue(target).Text("N0");
            case LabelFormatterValueType::MaxStarNum: {
                const auto* param = GetParamAs<UIAchievementInfoParam>();
                return param ? param->maxStarNum : 0;
            }
            case LabelFormatterValueType::WhyClosed:
                return DeedWays::WhyClosed(*data);
        }
        return String();
    };
    const auto holds = [&](LabelFormatterConditionType condition) {
        switch (condition) {
            case LabelFormatterConditionType::Always:
                return true;
            case LabelFormatterConditionType::IfIsInProgress:
                return Util::IsInProgress(achievement, *data);
            case LabelFormatterConditionType::IfIsWaitComplete:
                return isWaiting;
            case LabelFormatterConditionType::IfIsCompleted:
                return Util::IsCompleted(achievement);
            case LabelFormatterConditionType::IfIsWorldPointClearAchievement:
                return data->type == int32_t(AchievementType::WorldPointClear);
            case LabelFormatterConditionType::IfIsTotalStarInAreaAchievement:
                return data->type == int32_t(AchievementType::TotalStarInAreaCount);
            case LabelFormatterConditionType::IfHasWay:
                return Util::IsInProgress(achievement, *data) && !DeedWays::Of(*data).empty();
            case LabelFormatterConditionType::IfIsClosed:
                // A null reason means open. This is asked apart from whether there is a way to go,
                // so both conditions can hold at once.
                return Util::IsInProgress(achievement, *data) && !DeedWays::WhyClosed(*data).IsNull();
        }
        return false;
    };
    AnswerLayout(valueOf, holds);
}

void UIAchievementInfo::OnCompleteAchievement() {
    const Value source = Source();
    if (!source) return;
    // The callback holds the source it was asked for, so the new value goes there even if this
    // info shows another by then. When nothing was done, the value stays and nobody is told.
    CompleteAchievementSequence::Run(source->achievement, {this, [this, source](bool done) {
        if (!done) return;
        source->achievement = AchievementUtil::ValueOf(Team(), *source->CachedAchievementData());
        if (onCompleteAchievement) onCompleteAchievement();
    }});
}
void UIAchievementInfo::NotifyNotComplete() { UIAlert::Refuse("code.uiachievementinfo.0"); }
void UIAchievementInfo::GoThere() {
    auto* ways = Object().GetInParent<UIQuickWays>();
    if (!ways || !Source()) return;
    const AchievementData& deed = *Source()->CachedAchievementData();
    if (const String why = DeedWays::WhyClosed(deed); !why.IsNull()) UIAlert::Show(why);
    else DeedWays::Go(*ways, deed);
}

// ---- which are shown ----

namespace {

using Source = UIAchievementInfoSource;

// The null and row tests come before `test`, which is why the filters below may dereference the
// row unasked. The order of the sources stays.
AchievementSources Keep(const AchievementSources& sources, bool (*test)(const Source&)) {
    AchievementSources kept = Empty;
    for (const auto& source : sources)
        if (source && source->CachedAchievementData() && test(*source)) kept.push_back(source);
    return kept;
}

/// By the player, or by his house when it is the house's to do.
bool IsTaken(int32_t aid) {
    const AchievementData* data = RowOf::Achievement(aid);
    return data && Util::IsCompleted(AchievementUtil::ValueOf(Team(), *data));
}

const PlanSchema* HoursOf(const AchievementData& data) {
    const auto limit = std::ranges::find(data.limits, int32_t(AchievementLimitType::TimeRange), &AchievementLimitData::type);
    return limit == data.limits.end() ? nullptr : (*limit)->timeRangePlan.get();
}
/// When the login counts on that day.
PlanTimeRangeSchema HoursOn(const AchievementData& data, int64_t day) {
    // Ranges include their start and not their end. If the day begins within a range, that one
    // counts, otherwise the next: for hours from 12 to 14, a day beginning at 0 is past
    // yesterday's range and gets today's.
    const PlanTimeRangeSchema last = PlanSchemaUtil::GetLastTimeRangeOfPlan(HoursOf(data), day);
    return last.start <= day && day < last.end ? last : PlanSchemaUtil::GetNextTimeRangeOfPlan(HoursOf(data), day);
}

/// The hours of a day follow each other in a ring. One is shown once that before it was used or has gone by.
bool IsNextLogin(const AchievementData& data, const List<int32_t>& group) {
    // The first of a group has the last one before it: in a group of 3, index 0 looks to 2, index
    // 2 to 1.
    const bool isFirst = data.inGroupIdx == 0;
    const AchievementData* before = RowOf::Achievement(group.ValueAt(isFirst ? int64_t(group.size()) - 1 : data.inGroupIdx - 1));
    if (!before || !HoursOf(data) || IsTaken(data.aid)) return false;
    if (IsTaken(before->aid)) return true;
    const int64_t now = Now(), today = PlanSchemaUtil::GetCurBaseTimeOfPlan(HoursOf(data), now);
    // For the first, the hours before it were yesterday's. Take 12 to 14, 18 to 20 and 21 to 23,
    // none used, at 15: the first is over, the second shows because 14 has passed and 20 hasn't,
    // and the third waits for 20 to pass. An end of 0 counts as no hours.
    const int64_t lastEnd = HoursOn(*before, isFirst ? today - PlanSchemaUtil::OneDay : today).end;
    return lastEnd != 0 && lastEnd < now && now < HoursOn(data, today).end;
}

}  // namespace

AchievementSources UIAchievementListFilter::DefaultFilter(const AchievementSources& sources) { return Keep(sources, FilterHide); }
AchievementSources UIAchievementListFilter::AfterCompleteFilter(const AchievementSources& sources) {
    return Keep(sources, FilterAfterComplete);
}

// Expects a source with a row. The hide type can only take away; what passes it must still be the
// step its group shows.
bool UIAchievementListFilter::FilterHide(const Source& source) {
    const AchievementData& data = *source.CachedAchievementData();
    const bool isCompleted = Util::IsCompleted(source.achievement), isInProgress = Util::IsInProgress(source.achievement, data);
    const AchievementHideType hide = data.hideType;
    if (isInProgress && (hide == AchievementHideType::BeforeComplete || hide == AchievementHideType::BeforeAndAfterComplete)) return false;
    if (isCompleted && (hide == AchievementHideType::AfterComplete || hide == AchievementHideType::BeforeAndAfterComplete)) return false;
    return FilterHideGroupAchievement(source);
}

/// Of a group one step is shown at a time, and the last one stays.
bool UIAchievementListFilter::FilterHideGroupAchievement(const Source& source) {
    const AchievementData& data = *source.CachedAchievementData();
    const AchievementSetData* set = data.GetAchievementSetData();
    if (data.groupIdx < 0 || !set) return true;
    const List<int32_t> group = set->achievementGroups.ValueAt(data.groupIdx);
    // Logins run in a ring and have no last step that stays, so the rules below wouldn't fit.
    if (data.type == int32_t(AchievementType::LoginCount)) return IsNextLogin(data, group);
    // A step appears when the one before it is taken, not when its reward merely waits. In a group
    // of 3 with just the first taken, index 0 goes as it isn't the last, 1 shows and 2 stays
    // hidden.
    if (Util::IsCompleted(source.achievement)) return data.inGroupIdx == int32_t(group.size()) - 1;
    return data.inGroupIdx == 0 || IsTaken(group.ValueAt(data.inGroupIdx - 1));
}

bool UIAchievementListFilter::FilterAfterComplete(const Source& source) {
    // One with BeforeAndAfterComplete passes neither this nor FilterHide once completed.
    return Util::IsCompleted(source.achievement) && source.CachedAchievementData()->hideType == AchievementHideType::AfterComplete;
}
bool UIAchievementListFilter::FilterHideWorldAchievement(const Source& source) {
    const auto type = AchievementType(source.CachedAchievementData()->type);
    return type != AchievementType::WorldPointClear && type != AchievementType::WorldPointPerfectClear &&
           type != AchievementType::TotalStarInAreaCount;
}

// ---- in which order ----

static void SortBy(AchievementSources& sources, int32_t direction) {
    std::ranges::sort(sources, {}, [direction](const auto& source) {
        // The state comes first: waiting 0, open 1, completed 2. The direction turns only the ids
        // within a state, so with -1 the ids 7 and 9 become -7 and -9, and 9 leads.
        const int64_t value = source->achievement;
        const int32_t place = Util::IsCompleted(value) ? 2 : Util::IsWaitComplete(value, *source->CachedAchievementData()) ? 0 : 1;
        return std::pair(place, direction * Util::GetAid(value));
    });
}
void UIAchievementListSorter::AchievementDefaultSorter(AchievementSources& sources) { SortBy(sources, 1); }
void UIAchievementListSorter::AchievementCompleteTabSorter(AchievementSources& sources) { SortBy(sources, -1); }

void UIAchievementListSorter::PutDoableFirst(AchievementSources& sorted) {
    const int64_t now = Now();
    const auto first = std::ranges::find_if(sorted, [now](const auto& source) {
        const AchievementData& data = *source->CachedAchievementData();
        if (Util::IsWaitComplete(source->achievement, data)) return true;
        if (Util::IsCompleted(source->achievement)) return false;  // what is left for later comes before what is done
        if (!HoursOf(data)) return DeedWays::WhyClosed(data).IsNull();
        const PlanTimeRangeSchema last = PlanSchemaUtil::GetLastTimeRangeOfPlan(HoursOf(data), now);
        return last.start <= now && now < last.end;
    });
    // Moves that one to the front and leaves the order of the others: with C chosen, A B C D
    // becomes C A B D.
    if (first != sorted.end()) std::rotate(sorted.begin(), first, first + 1);
}

}  // namespace game
