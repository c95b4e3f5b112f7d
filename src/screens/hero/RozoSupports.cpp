/*
 * Shows the cheers on offer, what each does and how long it lasts, and lets the player start one.
 * A change of tab leads to Refresh, which filters and sorts the rows, writes the uses left and
 * sets the timers through FollowTime; when a timer is due, it calls Refresh again. OnUse opens the
 * detail popup, and its Yes marks the cheer as used, renews the list and opens the start popup,
 * after which she cheers. Rows are only read, and progress comes from the team's support record.
 */
#include "screens/hero/RozoSupports.h"

#include <algorithm>

#include "account/inn/InnDescTool.h"
#include "account/inn/RozoSupportBuffUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/PlanRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "screens/hero/RozoSupportPopups.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIRozoSupportInfo, labelName, labelDesc, labelBuffs, labelRemained, labelContents, labelLasts, labelBonus, labelNextBonus, sprIcon,
        labelRemainedApplicableTime, barRemainedApplicableTime, switcherHasApplicableTimeRange, switcherState)
MAY_LACK(UIRozoSupportInfo)
MEMBERS(UIRozoSupportListElem)
MEMBERS(UIRozoSupportList)
MEMBERS(UIRozoSupportListPopup, tabMenu, modelViewer, npcSpeech, labelRemainedUseCnt, labelRemainedResetTime, listRozoSupport)
METHODS(UIRozoSupportListPopup, OnTabStr, OnUse, OnHistory)

namespace {

/// Those of festivals are there for a while.
PlanTimeRangeSchema OfferOf(const RozoSupportData& support) {
    // The plan must not be null. Offered and OnRefresh look for one before they come here, and
    // FollowTime sets its timers only where there is one.
    return PlanSchemaUtil::GetLastTimeRangeOfPlan(support.applicableTimePlan.get(), Now());
}
const RozoSupportSchema& Own() { return *Team().support; }

}  // namespace

void UIRozoSupportInfo::OnRefresh() {
    if (!Source()) return;
    const RozoSupportData& support = *Source();
    const auto say = [](const Ref<UILabel>& label, const String& words) { Write(label, words); };
    if (sprIcon) sprIcon->SetSprite(Format("SupportIcon_{0}", support.supportType));
    Switch(switcherHasApplicableTimeRange, support.applicableTimePlan != nullptr);
    if (support.applicableTimePlan) ShowRemainedApplicableTime();
    say(labelName, RozoSupportDescTool::BuildName(support.supportType));
    say(labelDesc, Localizer::LT(Format("RozoSupportDesc1_{0}", support.supportType)));
    String buffs;
    // The separator goes before each entry but the first, here as in the contents below, so
    // neither text ends with one.
    for (const auto& buff : support.buffDatas) buffs += (buffs.empty() ? "" : "\n") + RozoSupportDescTool::BuildBuffDesc(*buff, 0);
    say(labelBuffs, buffs);
    String contents;
    for (const int32_t type : support.contTypes)
        contents += (contents.empty() ? "" : " · ") + RozoSupportDescTool::BuildBuffContentsName(type);
    say(labelContents, contents);
    // The last type alone doesn't tell whether that cheer still runs, so its progress is asked as
    // well.
    const bool isRunning = Own().lastSupportType == support.supportType && RozoSupportBuffUtil::IsInProgressSupport(Own(), Now());
    // Battles used are taken off only while it runs. With a limit of 10 and applyCnt 4 this gives
    // 6, and 10 for a cheer that isn't running. Without a limit the number means nothing, and the
    // labels below leave it out.
    const int32_t battles = support.maxBuffApplyCount - (isRunning ? Own().applyCnt : 0);
    say(labelLasts, support.maxBuffApplyCount > 0 ? Localizer::LTFormat("ui.hero.cheerlasts", battles) : String(Empty));
    const int32_t most = GetMaxBattleCountForAccumBonusReward(support);
    say(labelBonus, most > 0 ? Localizer::LTFormat(Format("RozoSupportDesc2_{0}", support.supportType).View(), most) : String(Empty));
    // This asks only whether it was the last cheer, not whether it still runs. With the next gift
    // at 10 battles and applyCnt 7, the label ends in 3.
    const auto* next =
        Own().lastSupportType == support.supportType ? support.FindNextAccumBonusRewardDataByApplyCnt(Own().applyCnt) : nullptr;
    say(labelNextBonus, next ? Localizer::LTFormat(Format("RozoSupportDesc3_{0}", support.supportType).View(), most) +
                                   Format(": {0}", next->accumCnt - Own().applyCnt)
                             : String(Empty));
    const bool isReady =
        RozoSupportBuffUtil::CanUseSupport(Own(), support.supportType, Now()) == RozoSupportBuffUtil::CanUseSupportResult::Ok;
    // Running is asked first, since a running cheer can't be ready as well. Spent takes in every
    // refusal, also that another cheer is in progress.
    Switch(switcherState, isRunning ? "Running" : isReady ? "Ready" : "Spent");
    say(labelRemained, isRunning && support.maxBuffApplyCount >= 0 ? Format("{0}/{1}", battles, support.maxBuffApplyCount) : String(Empty));
}

void UIRozoSupportInfo::ShowRemainedApplicableTime() {
    const PlanTimeRangeSchema offer = OfferOf(*Source());
    const int64_t left = offer.end - Now();
    // The test keeps an empty range from dividing by zero. The division is done in double, as
    // large 64-bit times would lose too much in float. With 25 of 100 left the bar stands at 0.25,
    // so it empties towards the end.
    if (barRemainedApplicableTime && offer.end > offer.start)
        barRemainedApplicableTime->Set(float(double(left) / double(offer.end - offer.start)));
    Write(labelRemainedApplicableTime,
          Localizer::LTFormat("code.uirozosupportlistpopup.5", TimeFormatter::GetSpecifiedTimeString(left, 1)));
}

// Goes through the steps in order and keeps the widest gap, counting the first from zero. Steps at
// 5, 15 and 20 have gaps of 5, 10 and 5, so the answer is 10. Without steps it is 0, on which
// OnRefresh leaves the bonus label empty.
int32_t UIRozoSupportInfo::GetMaxBattleCountForAccumBonusReward(const RozoSupportData& support) {
    int32_t longest = 0, last = 0;
    // The exchange hands back the previous step and stores this one in the same move. The steps
    // have to rise for the gaps to make sense.
    for (const auto& step : support.accumBonusRewardDatas)
        longest = std::max(longest, step->accumCnt - std::exchange(last, step->accumCnt));
    return longest;
}

void UIRozoSupportListPopup::Show(Func<void(bool, UIPopupResult)> callback) {
    // The flag is shared between the popup and its closing callback. OnUse can set it long after
    // Show has returned, and the callback can read it without touching the popup.
    const auto isUsed = std::make_shared<bool>(false);
    auto* popup = UIPopupBase::Show<UIRozoSupportListPopup>("Ui/Popup/RozoSupport/RozoSupportListPopup",
                                                            [callback = std::move(callback), isUsed](UIPopupResult result) {
        if (callback) callback(*isUsed, result);
    });
    if (!popup) return;
    popup->_isUsed = isUsed;
    popup->tabMenu->Init("Normal");
}

/// Those of events come and go by the calendar.
List<const RozoSupportData*> UIRozoSupportListPopup::Offered(bool isEvent) const {
    List<const RozoSupportData*> offered = Empty;
    for (const auto& support : RozoSupportRows().supportDatas) {
        if (support->isEvent != isEvent) continue;
        if (support->applicableTimePlan) {
            const PlanTimeRangeSchema offer = OfferOf(*support);
            // The start belongs to the range and the end doesn't: an offer from 100 to 200 is
            // there at 100 and at 199, but not at 200. Cheers without a plan skip this test.
            if (Now() < offer.start || Now() >= offer.end) continue;
        }
        offered.push_back(support.get());
    }
    return offered;
}

void UIRozoSupportListPopup::OnTabStr(const String& tab) {
    if (tab == "Event") {
        // The visit is noted before the list is looked at, so it counts even when there is nothing
        // on offer.
        if (TeamSaveData* saved = Session::Instance().TeamSaveData()) saved->SetLatestRozoSupportEventTimestamp(Now());
        if (Offered(true).empty()) {
            UIAlert::Refuse("code.uirozosupportlistpopup.3");
            // Returning here keeps the Refresh below from drawing an empty event list.
            return tabMenu->Init("Normal");
        }
    }
    Refresh();
}

void UIRozoSupportListPopup::Refresh() {
    const bool isEvent = IsEvent();
    // False sorts before true, so the last used cheer leads and the rest follow by type. Types 1,
    // 2 and 3 with 3 used last come out as 3, 1, 2.
    listRozoSupport->customSorter = [](List<const RozoSupportData*>& supports) {
        std::ranges::sort(supports, {}, [](const RozoSupportData* one) {
            return std::pair(one->supportType != Own().lastSupportType, one->supportType);
        });
    };
    listRozoSupport->SetSourceList(Offered(isEvent)).Renew();
    // This has to follow Renew, because the timers are set for the elements the list holds now.
    FollowTime();
    const int32_t most = isEvent ? RozoSupportRows().maxEventSupportUseCnt : RozoSupportRows().maxNormalSupportUseCnt;
    // Should more uses be counted than the limit allows, the label says 0 and not a negative
    // number.
    const int32_t left = std::max(0, most - RozoSupportBuffUtil::CalcUseCnt(Own(), isEvent, Now()));
    labelRemainedUseCnt->SetText(
        Localizer::LTFormat(isEvent ? "code.uirozosupportlistpopup.4" : "code.uirozosupportlistpopup.1", left, most));
    const int64_t reset = PlanSchemaUtil::GetNextTimeRangeOfPlan(RozoSupportRows().useCntResetPlan.get(), Now()).start - Now();
    labelRemainedResetTime->SetText(
        Localizer::LTFormat("commonstring.msg.refreshAfterSometime", TimeFormatter::GetSpecifiedTimeString(reset, 1)));
}

void UIRozoSupportListPopup::OnUse(UIRozoSupportListElem& element) {
    const RozoSupportData& support = *element.Source();
    // The callback keeps the type and a Ref to the list popup, but not the element, which the
    // Refresh in it may give to another row. An answer that comes when the list popup is gone does
    // nothing.
    UIRozoSupportDetailPopup::Show(support, [self = Ref<UIRozoSupportListPopup>(this), type = support.supportType](UIPopupResult result) {
        if (!self || result != UIPopupResult::Yes) return;
        *self->_isUsed = true;
        // The list is renewed before the start popup opens, so it already shows the new state
        // behind it.
        self->Refresh();
        UIRozoSupportStartPopup::Show(type, [self](UIPopupResult) {
            // The list may have been closed while the start popup played, so self is tested once
            // more.
            if (self) self->Cheer();
        });
    });
}
void UIRozoSupportListPopup::Cheer() {
    modelViewer->ChangeCharacterState("action1");
    npcSpeech->SetText(Localizer::LT("code.uirozosupportlistpopup.2"));
}
void UIRozoSupportListPopup::OnHistory() { UIRozoSupportRewardHistoryPopup::Show(nullptr); }

/// Another day brings new cheers, and those of festivals leave when their time is over.
void UIRozoSupportListPopup::FollowTime() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    // Each Refresh comes through here. Without clearing, timers for elements no longer shown would
    // pile up beside the new ones.
    times.Clear();
    // One callback serves the daily reset and the end of each offer, since both can change what is
    // listed and how many uses are left.
    const auto renew = [this](int64_t) {
        Refresh();
        return TimeEventOnTimeResult::KeepRunning;
    };
    times.SetPlanStartTime("RozoSupportResetPlan", TimeEventPriority::High, RozoSupportRows().useCntResetPlan)
        .SetOnUpdate([this](int64_t left) {
        // Between two refreshes only this label is rewritten, from the time that the timer itself
        // hands over.
        labelRemainedResetTime->SetText(
            Localizer::LTFormat("commonstring.msg.refreshAfterSometime", TimeFormatter::GetSpecifiedTimeString(left, 1)));
    }).SetOnTime(renew);
    // Only cheers with a plan get a timer. The type is part of its name, so that several offers
    // can run out side by side.
    for (UIRozoSupportListElem* element : listRozoSupport->ContElems())
        if (const auto& plan = element->Source()->applicableTimePlan)
            times.SetPlanEndTime(Format("RozoSupportApplicableTimeout{0}", element->Source()->supportType), TimeEventPriority::High, plan)
                .SetOnUpdate([element = Ref(element)](int64_t) {  // that is until the next range has ended
                // The element is held by a Ref and tested, as it may be gone when an update comes.
                if (element) element->ShowRemainedApplicableTime();
            })
                .SetOnTime(renew);
}

}  // namespace game
