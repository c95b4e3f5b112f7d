#include "screens/hero/RozoSupports.h"

#include <algorithm>

#include "account/inn/InnDescTool.h"
#include "account/inn/RozoSupportBuffUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/PlanSchemaUtil.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/PlanRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "screens/hero/HeroSequences.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIRozoSupportInfo, labelName, labelDesc, labelBuffs, labelRemained, switcherState)
MEMBERS(UIRozoSupportListElem)
MEMBERS(UIRozoSupportList)
MEMBERS(UIRozoSupportListPopup, tabMenu, modelViewer, npcSpeech, labelRemainedUseCnt, labelRemainedResetTime, listRozoSupport)
METHODS(UIRozoSupportListPopup, OnTabStr, OnUse)

namespace {

const RozoSupportBalanceData& Rules() { return *BalanceManager::GetRozoSupportBalanceData(); }
const RozoSupportSchema& Own() { return *Session::Instance().Team().support; }
int64_t Now() { return TimeUtil::GetCurrentServerTick(); }

}  // namespace

void UIRozoSupportInfo::OnRefresh() {
    if (!Source()) return;
    const RozoSupportData& support = *Source();
    const auto say = [](const Ref<UILabel>& label, const String& words) {
        if (label) label->SetText(words);
    };
    say(labelName, RozoSupportDescTool::BuildName(support.supportType));
    say(labelDesc, Localizer::LT(Format("RozoSupportDesc1_{0}", support.supportType)));
    String buffs;
    for (const auto& buff : support.buffDatas) buffs += (buffs.empty() ? "" : "\n") + RozoSupportDescTool::BuildBuffDesc(*buff, 0);
    say(labelBuffs, buffs);
    const bool isRunning = Own().lastSupportType == support.supportType && RozoSupportBuffUtil::IsInProgressSupport(Own(), Now());
    const bool isReady =
        RozoSupportBuffUtil::CanUseSupport(Own(), support.supportType, Now()) == RozoSupportBuffUtil::CanUseSupportResult::Ok;
    if (switcherState) switcherState->Switch(isRunning ? "Running" : isReady ? "Ready" : "Spent");
    say(labelRemained, isRunning && support.maxBuffApplyCount >= 0
                           ? Format("{0}/{1}", support.maxBuffApplyCount - Own().applyCnt, support.maxBuffApplyCount)
                           : String(Empty));
}

void UIRozoSupportListPopup::Show(Func<void(bool, UIPopupResult)> callback) {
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
    for (const auto& support : Rules().supportDatas) {
        if (support->isEvent != isEvent) continue;
        if (const PlanSchema* plan = support->applicableTimePlan.get()) {
            const PlanTimeRangeSchema range = PlanSchemaUtil::GetLastTimeRangeOfPlan(plan, Now());
            if (Now() < range.start || Now() >= range.end) continue;
        }
        offered.push_back(support.get());
    }
    return offered;
}

void UIRozoSupportListPopup::OnTabStr(const String& tab) {
    if (tab == "Event") {
        if (TeamSaveData* saved = Session::Instance().TeamSaveData()) saved->SetLatestRozoSupportEventTimestamp(Now());
        if (Offered(true).empty()) {
            UIAlert::Show(Localizer::LT("code.uirozosupportlistpopup.3"));
            return tabMenu->Init("Normal");
        }
    }
    Refresh();
}

void UIRozoSupportListPopup::Refresh() {
    const bool isEvent = IsEvent();
    listRozoSupport->SetSourceList(Offered(isEvent)).Renew();
    const int32_t most = isEvent ? Rules().maxEventSupportUseCnt : Rules().maxNormalSupportUseCnt;
    const int32_t left = std::max(0, most - RozoSupportBuffUtil::CalcUseCnt(Own(), isEvent, Now()));
    labelRemainedUseCnt->SetText(
        Localizer::LTFormat(isEvent ? "code.uirozosupportlistpopup.4" : "code.uirozosupportlistpopup.1", left, most));
    const int64_t reset = PlanSchemaUtil::GetNextTimeRangeOfPlan(Rules().useCntResetPlan.get(), Now()).start - Now();
    labelRemainedResetTime->SetText(
        Localizer::LTFormat("commonstring.msg.refreshAfterSometime", TimeFormatter::GetSpecifiedTimeString(reset, 2)));
}

void UIRozoSupportListPopup::OnUse(UIRozoSupportListElem& element) {
    UseRozoSupportSequence::Run(element.Source()->supportType, {this, [this](bool done) {
                                                                    if (!done) return;
                                                                    *_isUsed = true;
                                                                    Refresh();
                                                                    modelViewer->ChangeCharacterState("action1");
                                                                    npcSpeech->SetText(Localizer::LT("code.uirozosupportlistpopup.2"));
                                                                }});
}

}  // namespace game
