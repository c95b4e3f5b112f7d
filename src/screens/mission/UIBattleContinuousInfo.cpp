/*
 * Keeps a series of battles going from one screen to the next, and ends it. In a battle the sign
 * only finds its place and follows the control state; its first Init also hooks the view loader,
 * so that a report opening later gets a sign of its own. There a routine waits until the page is
 * done and read, then starts the stage again or tells why the series broke. Stop clears the flag
 * in the parameters of battle and report, while isStopped carries the press over to a sign that is
 * made later.
 */
#include "screens/mission/UIBattleContinuousInfo.h"

#include "account/team/Session.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/screen/PlayerController.h"
#include "core/TimeUtil.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "screens/parts/report/ReportPopups.h"
#include "screens/report/ReportView.h"
#include "screens/team/UITeamLevelUpPopup.h"
#include "text/Localizer.h"
#include "ui/UILoader.h"
#include "ui/UIMessagePopup.h"
#include "ui/UITooltipBase.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIBattleContinuousInfo, popupWaitDuration, retryWaitDuration, currentEnergyCount, placeInReport, placeInPause, placeInManor)
MAY_LACK(UIBattleContinuousInfo, currentEnergyCount)
METHODS(UIBattleContinuousInfo, Stop)

namespace {

PerWorld<bool> isStopped;  // pressed while a screen changed: it counts for the next that opens
// The loader that has the handler already. Init runs for each new sign, and without this the
// handler would be added again and a report would get several signs.
PerWorld<Ref<ViewLoader>> followed;

// Null unless the report is the current view. Init takes this to mean that the sign stands in a
// battle.
ReportViewParam* Report() {
    ViewLoader& loader = ViewLoader::Instance();
    return loader.CurrentViewType() == ViewType::ReportView ? loader.GetViewParam<ReportViewParam>(ViewType::ReportView) : nullptr;
}
/// The report's page, once it has shown everything.
ReportViewContext* ShownReport() {
    // The view may have no page yet, or one still playing its sequence; both give null, so a
    // caller can simply ask again.
    ViewBase* view = Report() ? ViewLoader::Instance().CurrentView() : nullptr;
    auto* page = view ? view->GetCurrentViewContext<ReportViewContext>() : nullptr;
    return page && page->IsLastSequenceDone() ? page : nullptr;
}

/// The report belongs to others: the sign hangs itself into it.
void OnAfterStartupView(ViewBase& view) {
    const ReportViewParam* report = view.ViewType() == ViewType::ReportView ? view.GetViewParam<ReportViewParam>() : nullptr;
    // A series that has just broken has its flag down but carries a reason. Such a report needs
    // the sign too, since the sign is what tells the reason.
    if (!report || (!report->doContinuousBattle && report->continuousBattleBrokenType == ContinuousBattleBrokenType::None)) return;
    const bool isLeague = report->battle && GameModeUtility::IsFlagPvp(report->battle->modeType);
    const auto sign =
        UILoader::LoadPrefab(isLeague ? "Ui/Prefab/Battle/UIBattleFlagPvpContinuousInfo" : "Ui/Prefab/Battle/UIBattleContinuousInfo");
    if (sign) sign->Instantiate(view.GetWorld(), &view.Object()).Get<UIBattleContinuousInfo>()->Init({});
}

// Lack of energy gets the popup that shows where energy is found; the other reasons are only told.
void TellWhy(ContinuousBattleBrokenType why) {
    if (why == ContinuousBattleBrokenType::NoEnergy)
        UIGameResourceLocationInfoPopup::Show(Localizer::LT("code.uibattlecontinuousinfo.9"), false, GameResourceType::Energy, nullptr,
                                              nullptr);
    else UIMessagePopup::Show(Empty, ContinuousBattleUtil::GetContinuousBattleBrokenMsg(why), nullptr);
}

}  // namespace

void UIBattleContinuousInfo::Begin() { *isStopped = false; }

void UIBattleContinuousInfo::Init(const BattleSubUi&) {
    ViewLoader& loader = ViewLoader::Instance();
    if (followed.Get() != &loader) {
        followed = &loader;
        loader.onAfterStartupView.Add(&loader, OnAfterStartupView);
    }
    Refresh();
    // Stop runs again for the new screen, because the flag in its parameter has to fall as well.
    // isStopped stays set until Begin.
    if (*isStopped) return Stop();
    const ReportViewParam* report = Report();
    if (!report) {
        PlayerController& player = PlayerController::Instance();
        // Taking the old handler off first keeps it single if Init runs twice on the same sign.
        player.ControlStateChanged.RemoveAllOf(this);
        player.ControlStateChanged.Add(this, [this](ControlState state) { MakeRoom(state); });
        return MakeRoom(player.ControlState());
    }
    for (const auto& part : Object().Children()) part->SetActive(report->doContinuousBattle);  // there may be nothing left to stop
    Object().SetLocalPosition(placeInReport);
    UIPopupBase::onShowPopup().Add(this, [this](UIPopupBase& popup) { OnShowPopup(popup); });
    GetWorld().Start(*this, CheckContinuousBattle());
}

void UIBattleContinuousInfo::Refresh() {
    if (!currentEnergyCount) return;  // these battles burn none
    const int32_t energy = Team().GetCurEnergy(Now());
    currentEnergyCount->SetText(Localizer::LTFormat("code.uibattlecontinuousinfo.8", FormatValue(energy).Text("N0")));
}

/// For the buttons of a pause, and in a manor for those who can be called.
void UIBattleContinuousInfo::MakeRoom(ControlState state) {
    // The manor goes before the pause: there the sign keeps its place even while the battle is
    // paused.
    const bool isManor = Stage::CurrentMode().Type == GameModeType::ManorDefense;
    Object().SetLocalPosition(isManor ? placeInManor : state == ControlState::Paused ? placeInPause : Vec3{});
}

Routine UIBattleContinuousInfo::CheckContinuousBattle() {
    co_await Until([] { return ShownReport() != nullptr; });
    co_await Seconds(retryWaitDuration);
    co_await Until([] { return !UIPopupBase::GetLastPopup() && !UITooltipBase::IsAnyShown(); });  // he reads what he has found
    // The waits above last many frames and the player may have left the report meanwhile, so both
    // are looked up only now.
    ReportViewParam* report = Report();
    ReportViewContext* page = ShownReport();
    if (!report || !page) co_return;
    if (report->doContinuousBattle) {
        // Holds the parameter through the retry. Its address is compared below, which means
        // something only while the object still lives.
        const Ptr<ReportViewParam> told = report->shared_from_this();
        page->RetryStage();
        co_await Until([page = Ref<ReportViewContext>(page)] { return !page || !page->IsRetrying(); });
        // Another view or another report is up, so the retry went through and the flag must stay
        // as it is.
        if (Report() != told.get()) co_return;
        told->doContinuousBattle = false;  // the next battle was refused, and he has read why
        Object().Destroy();
        co_return;
    }
    // The reason is taken out as it is read, so the same parameter can't tell it twice.
    const auto why = std::exchange(report->continuousBattleBrokenType, ContinuousBattleBrokenType::None);
    if (why != ContinuousBattleBrokenType::None) TellWhy(why);
    Object().Destroy();
}

/// What the report celebrates goes by itself: nobody need be there.
void UIBattleContinuousInfo::OnShowPopup(UIPopupBase& popup) {
    if (!dynamic_cast<UITeamLevelUpPopup*>(&popup) && !dynamic_cast<UIRewardPopup*>(&popup) && !dynamic_cast<UIReportChestPopup*>(&popup))
        return;
    // After the wait the popup may be gone, or another may lie over it; it is closed only if it is
    // still the topmost.
    GetWorld().GetTweens().After(this, popupWaitDuration, [shown = Ref<UIPopupBase>(&popup)] {
        if (shown && UIPopupBase::GetLastPopup() == shown.Get()) shown->Close();
    });
}

void UIBattleContinuousInfo::Stop() {
    *isStopped = true;
    ViewLoader& loader = ViewLoader::Instance();
    // The battle's parameter is cleared whatever view is current, the report's only while the
    // report is shown.
    if (auto* battle = loader.GetViewParam<BattleViewParam>(ViewType::BattleView)) battle->doContinuousBattle = false;
    if (ReportViewParam* report = Report()) report->doContinuousBattle = false;
    // The rest of this battle is fought as the player likes it: somebody must lead.
    if (auto* battle = dynamic_cast<BattleView*>(loader.CurrentView())) battle->InvalidateAutoBattleMode();
    Object().Destroy();
}

}  // namespace game
