/*
 * Shows both sides before a league battle and lets the player change his own. OnStartup sets the
 * switches and asks for the background; when that is there, Begin fills the grand or the normal
 * widget. Until then hasBegun is false, and the buttons for battle, tactics, squads and heroes do
 * nothing. Before a battle or another screen opens, ApplyModifiedMySquad hands over what was
 * changed, and the next step waits in its callback.
 */
#include "screens/pvp/FlagPvpMatchingView.h"

#include "account/modes/FlagPvpDeals.h"
#include "account/team/Session.h"
#include "account/team/SquadSchemaUtil.h"
#include "engine/object/Members.h"
#include "screens/pvp/FlagPvpViewUtil.h"
#include "screens/pvp/MatchingViewGrandWidget.h"
#include "screens/pvp/MatchingViewNormalWidget.h"
#include "screens/pvp/UIFlagPvpFirstTargetInfoPopup.h"
#include "screens/team/SquadUtil.h"
#include "screens/team/SquadView.h"
#include "showcase/UIEffectUtil.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(FlagPvpMatchingView, widget, grandWidget, tabAtkSquad, effectRoot, switcherIsGrand, switcherCanFight, switcherByFirstTargetInfoMode)
METHODS(FlagPvpMatchingView, DoBattle, MoveToSquadView, MoveToHeroView, CompareTactics, OnChangeAtkSquad, OnSelectInvalidAtkSquad,
        OnChangeShowFirstTargetInfoMode, ShowFirstTargetInfo)

namespace {

const Screen<FlagPvpMatchingView> screen({.needsParam = true, .title = [](const ScreenState&) -> ScreenTitle {
                                              return Team().name;
                                          }, .music = SoundCategory::FlagPvpView, .hasPurses = false});

// A squad that doesn't exist counts as empty.
bool HasAnybody(int32_t squadIdx) {
    const Ptr<SquadSchema> squad = Team().GetSquad(squadIdx);
    return squad && !SquadSchemaUtil::IsEmptySquad(*squad);
}

}  // namespace

void FlagPvpMatchingView::OnStartup() {
    Switch(switcherIsGrand, IsGrand());
    const List<int32_t> defences = {SquadSchema::FlagPvpDef1SquadIdx, SquadSchema::FlagPvpDef2SquadIdx, SquadSchema::FlagPvpDef3SquadIdx};
    // A grand battle can always be fought from here. A normal one needs the three defence squads
    // to give no reason for being too weak; a null text means there is none.
    Switch(switcherCanFight, IsGrand() || SquadUtil::WhyTooWeakInFlagPvpNormal(defences, "{0}").IsNull());
    ShowMode();
    // The background may arrive after the player has left, so the callback asks whether the view
    // is still there and started.
    ViewBackgroundManager::Instance().ChangeBackground("FlagPvpMatching", [self = Ref<FlagPvpMatchingView>(this)] {
        if (self && self->IsStarted()) self->Begin();
    });
}

void FlagPvpMatchingView::Begin() {
    // Both widgets are required, though only one is entered, because leaving and going back call
    // on both without asking again.
    if (!widget || !grandWidget) return;
    hasBegun = true;
    if (effectRoot) UIEffectUtil::FlashVersus("Effect/Ui/Versus", *effectRoot);
    if (IsGrand()) return grandWidget->OnEnter(Param()->rival);
    constexpr int32_t First = SquadSchema::FlagPvpAtk1SquadIdx;
    // A reference into the param: a correction made here is what DoBattle and MoveToSquadView read
    // later. If the asked squad is empty the first attack squad is taken, even if that one is
    // empty too.
    int32_t& squadIdx = Param()->initialAtkSquadIdx;
    if (!HasAnybody(squadIdx)) squadIdx = First;
    widget->OnEnter(squadIdx, Param()->rival);
    // Relies on the three attack squads having successive indices.
    if (tabAtkSquad) tabAtkSquad->Show({First, First + 1, First + 2}, squadIdx, HasAnybody);
}

void FlagPvpMatchingView::OnCleanup() {
    // The exchange lets the widgets exit once, and only after Begin. Both get OnExit, so it must
    // also work for the one that wasn't entered.
    if (std::exchange(hasBegun, false)) {
        widget->OnExit();
        grandWidget->OnExit();
    }
    ViewBackgroundManager::Leave();
}

/// Nobody waits for the answer: the next screen shows the account, which has the changes already.
void FlagPvpMatchingView::CheckWhenBack(Func<void(bool)> callback) {
    // While tactics are compared, going back calls CompareTactics instead and answers false, so
    // the player stays on this screen.
    if (hasBegun && (widget->IsShowingTactics() || grandWidget->IsShowingTactics())) {
        CompareTactics();
        return callback(false);
    }
    if (hasBegun) widget->ApplyModifiedMySquad([] {});
    callback(true);
}

// ---- the buttons ----

void FlagPvpMatchingView::DoBattle() {
    if (!hasBegun) return;
    // The battle starts in the callback so that it is fought with the changed squad. By then the
    // view may be gone, hence the check.
    widget->ApplyModifiedMySquad([self = Ref<FlagPvpMatchingView>(this)] {
        if (!self || !self->IsStarted()) return;
        const int32_t squadIdx = self->IsGrand() ? SquadSchema::FlagPvpGrandSquad1Idx : self->Param()->initialAtkSquadIdx;
        FlagPvpViewUtil::StartBattle(self->Param()->type, squadIdx, self->Param()->rival);
    });
}

void FlagPvpMatchingView::MoveToSquadView() {
    // True means that the notice about battle power has been shown, and the move is dropped.
    if (!hasBegun || FlagPvpViewUtil::CheckHasRequiredBattlePowerAndShowNoticeMsg(Param()->type)) return;
    widget->ApplyModifiedMySquad([self = Ref<FlagPvpMatchingView>(this)] {
        if (!self || !self->IsStarted()) return;
        const auto param = std::make_shared<SquadViewParam>();
        param->initialSquadIdx = self->IsGrand() ? int32_t(SquadSchema::FlagPvpGrandSquad1Idx) : self->Param()->initialAtkSquadIdx;
        param->canUnsetControlActor = !self->IsGrand();
        ViewLoader::Instance().Push(ViewType::FlagPvpSquadView, param);
    });
}

void FlagPvpMatchingView::MoveToHeroView() {
    if (!hasBegun) return;
    widget->ApplyModifiedMySquad([self = Ref<FlagPvpMatchingView>(this)] {
        if (self && self->IsStarted()) ViewLoader::Instance().Push(ViewType::HeroView);
    });
}

void FlagPvpMatchingView::CompareTactics() {
    if (!hasBegun) return;
    if (IsGrand()) grandWidget->CompareTactics();
    else widget->CompareTactics();
}

void FlagPvpMatchingView::OnChangeAtkSquad(int32_t squadIdx) {
    if (!hasBegun || Param()->initialAtkSquadIdx == squadIdx) return;
    Param()->initialAtkSquadIdx = squadIdx;
    // Changes are handed over while the widget still holds the old squad; after SetMySquad it
    // would hold the new one.
    widget->ApplyModifiedMySquad([] {});
    widget->SetMySquad(squadIdx);
}
void FlagPvpMatchingView::OnSelectInvalidAtkSquad(int32_t) { UIAlert::Refuse("code.flagpvpmatchingviewcontextnormal.1"); }

/// Ours, theirs, everybody's, none.
void FlagPvpMatchingView::OnChangeShowFirstTargetInfoMode() {
    using Widget = MatchingViewNormalWidget;
    // Indexed by the present mode, so the array hangs on the widget's numbering. The round named
    // above comes out when Nobodys is 0, Everybodys 1, Ours 2 and Theirs 3: from 2 it goes to
    // Next[2], Theirs.
    constexpr int32_t Next[] = {Widget::Ours, Widget::Nobodys, Widget::Theirs, Widget::Everybodys};
    const int32_t mode = Widget::ShowFirstTargetInfo();
    // A mode outside 0 to 3 begins the round again at Ours.
    if (widget) widget->SetShowFirstTargetInfoMode(mode >= 0 && mode < 4 ? Next[mode] : int32_t(Widget::Ours));
    ShowMode();
}
// Reads the mode from the widget class and not from this view, so the switch can be set at
// startup, before a widget is entered.
void FlagPvpMatchingView::ShowMode() { Switch(switcherByFirstTargetInfoMode, MatchingViewNormalWidget::ShowFirstTargetInfo()); }

void FlagPvpMatchingView::ShowFirstTargetInfo() { UIFlagPvpFirstTargetInfoPopup::Show(); }

}  // namespace game
