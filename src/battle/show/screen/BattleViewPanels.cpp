/*
 * Decides which slides and sub-panels of a battle are on the screen. RefreshUiByControlState puts
 * the whole slide list through IsIn, which reads pause, mode and the heroes' lives afresh, so a
 * change of one of these shows only after another call. HideUI and ShowUI share one set of holders
 * and refresh when that set reports a change. Sub-panels live apart from this in _subUIList, one
 * per type name, from ShowSubUI until HideSubUI or HidePanels destroys them.
 */
#include <algorithm>

#include "account/team/GameOptionManager.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/screen/ModeLook.h"
#include "battle/show/screen/PlayerController.h"
#include "data/StageRecords.h"
#include "engine/base/Log.h"
#include "ui/OptionalParts.h"
#include "ui/UILoader.h"
#include "ui/UISlide.h"

// Which of a battle's panels are to be seen, and when.

namespace game {

bool BattleView::IsIn(const BattleUiByControlState& panel) const {
    using enum BattleUiByControlState::When;
    const bool paused = PlayerController::Instance().ControlState() == ControlState::Paused;
    // Both sides are booleans: while nothing is paused, a Playing panel compares false with false
    // and passes, a Paused one true with false and is out.
    if (panel.slideInState != Always && (panel.slideInState == Paused) != paused) return false;
    const GameMode& rules = Stage::CurrentMode();
    if (panel.isForOrders && (rules.IsResting() || !rules.IsSupportedController())) return false;
    // A rest counts as full auto whatever the mode says, so only panels with isInFullAutoMode pass
    // then.
    const AutoBattleModeType mode = rules.IsResting() ? AutoBattleModeType::FullAuto : rules.AutoBattleMode();
    const bool suitsMode = mode == AutoBattleModeType::Manual     ? panel.isInManualMode
                           : mode == AutoBattleModeType::SemiAuto ? panel.isInSemiAutoMode
                                                                  : panel.isInFullAutoMode;
    const ActorGroup* team = Team();
    const bool lives = team && std::ranges::any_of(team->Actors(), [](const Ref<IActor>& hero) { return hero && !hero->IsDead(); });
    return suitsMode && (lives ? panel.isAnyMemberAlive : panel.isAllMemberDead);
}
/// What is to be seen now. The layout lists what there is.
void BattleView::RefreshUiByControlState() {
    if (!Stage::Instance()) return;
    // Two levels: free shows the root, any lets the slides in. Once there is a result the slides
    // leave, but the root and the sub-panels under it stay.
    const bool free = _plays && _uiHeldOff.IsEmpty(), any = free && _result == BattleResult::None;
    Show(rootPanels, free);
    for (const auto& panel : battleUiByControlStateList)
        if (panel->slide) panel->slide->BeginSlide(any && IsIn(*panel));
}
void BattleView::HideUI(const Living& who) {
    if (_uiHeldOff.Add(who)) RefreshUiByControlState();
}
void BattleView::ShowUI(const Living& who) {
    if (_uiHeldOff.Remove(who)) RefreshUiByControlState();
}

// ---- those of some battles ----

/// The mode names its own. Every battle has one that tells how far it has come.
void BattleView::ShowPanels() {
    Stage::CurrentMode().ShowSubUI();
    // Asked after the mode has added its own panels, so the clock comes only where none of them is
    // a course panel.
    if (ModeLook::Current().shouldShowMenuButtons &&
        std::ranges::none_of(_subUIList, [](const auto& panel) { return panel && panel->IsCourse(); }))
        ShowSubUI({.name = "UIBattleElapsedTime"});
    if (const String own = Param()->feature ? Param()->feature->Panel() : String(Empty); !own.empty()) ShowSubUI({.name = own});
    if (Param()->doContinuousBattle)
        ShowSubUI({.name = "UIBattleContinuousInfo",
                   .templateName = GameModeUtility::IsFlagPvp(Param()->modeType) ? "UIBattleFlagPvpContinuousInfo" : ""});
    if (const auto& row = Param()->stageData; row && row->stageType == StageType::Normal) ShowSubUI({.name = "UIBattleGainedRewards"});
    if (GameOptionManager::Instance().ShowActorState()) ShowSubUI({.name = "UIBattleDevStat"});
    ShowStatistics(GameOptionManager::Instance().RealtimeBattleStatMode());
}
void BattleView::ShowStatistics(RealtimeBattleStatModeType mode) {
    const bool tellsItself = GameModeUtility::IsFlagPvp(Stage::CurrentMode().Type);  // leagues have their own panel for it
    if (mode == RealtimeBattleStatModeType::None || tellsItself) HideSubUI("UIBattleRealtimeStat");
    else ShowSubUI({.name = "UIBattleRealtimeStat"});
}
void BattleView::HidePanels() {
    // The list is emptied before anything is destroyed, so nothing that runs meanwhile finds a
    // dying panel in it.
    for (const auto& shown : std::exchange(_subUIList, {}))
        if (shown) shown->Object().Destroy();
}

UIBattleSubUi* BattleView::ShowSubUI(const BattleSubUi& panel) {
    // A second request for the same type sets up the living panel anew instead of stacking
    // another. templateName isn't compared, so the first template stays.
    for (const auto& shown : _subUIList)
        if (shown && panel.name == shown->GetType().name) {
            shown->Init(panel);
            return shown.Get();
        }
    GameObject* object =
        UILoader::Instantiate("Ui/Prefab/BattleView/Sub/" + (panel.templateName.empty() ? panel.name : panel.templateName));
    if (!object) return nullptr;
    object->SetParent(rootPanels ? rootPanels.Get() : &Object(), true);
    // The panel is found by its type name among the components, so that name has to fit even where
    // the template is called otherwise.
    for (const auto& component : object->Components())
        if (panel.name == component->GetType().name) {
            auto* made = dynamic_cast<UIBattleSubUi*>(component.get());
            if (!made) break;
            _subUIList.push_back(made);
            made->Init(panel);
            return made;
        }
    LogError("the template of " + std::string(panel.name.View()) + " has no such panel");
    object->Destroy();
    return nullptr;
}
void BattleView::HideSubUI(const String& name) {
    std::erase_if(_subUIList, [&name](const Ref<UIBattleSubUi>& shown) {
        // Entries whose panel has gone by another way are dropped in passing.
        if (!shown) return true;
        if (name != shown->GetType().name) return false;
        shown->Object().Destroy();
        return true;
    });
}

}  // namespace game
