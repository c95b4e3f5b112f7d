/*
 * Shows the two sides of a tournament game and starts its replay. The names and the result are set
 * at once, while the widget is entered only when the background has loaded. The same widget can
 * show a comparison of tactics, which covers the names and has to be closed before the page can be
 * left.
 */
#include "screens/pvp/TournamentMatchingView.h"

#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/pvp/LeagueDescTools.h"
#include "screens/pvp/FlagPvpViewUtil.h"
#include "screens/pvp/MatchingViewNormalWidget.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(TournamentMatchingView, widget, labelTeamNameA, labelTeamNameB, rootNames, switcherIsDecided)
METHODS(TournamentMatchingView, Replay, CompareTactics)

static const Screen<TournamentMatchingView> screen({.needsParam = true, .title = [](const ScreenState& state) -> ScreenTitle {
                                                        const auto* param = state.Param<TournamentMatchingViewParam>();
                                                        // The title may be asked for without a match, and is
                                                        // then empty.
                                                        if (!param || !param->matchSchema) return String(Empty);
                                                        return TournamentDescTool::BuildGameName(param->matchSchema->round,
                                                                                                 param->matchSchema->order);
                                                    }, .music = SoundCategory::FlagPvpView, .hasPurses = false, .fillsWideWindows = false});

void TournamentMatchingView::OnStartup() {
    if (labelTeamNameA) labelTeamNameA->SetPlainText(Param()->a.team->name);
    if (labelTeamNameB) labelTeamNameB->SetPlainText(Param()->b.team->name);
    // An empty winner's id means that the game is still undecided; Replay goes by the same test.
    Switch(switcherIsDecided, !Param()->matchSchema->winTeamId.empty());
    ViewBackgroundManager::Instance().ChangeBackground("FlagPvpMatching", [self = Ref<TournamentMatchingView>(this)] {
        // The background may finish loading after the page has closed, so the view is checked
        // before the widget is entered.
        if (self && self->IsStarted() && self->widget) self->widget->OnEnter(self->Param()->a, self->Param()->b);
    });
}
void TournamentMatchingView::OnCleanup() {
    if (widget) widget->OnExit();
    ViewBackgroundManager::Leave();
}

/// As before a battle of one's own.
void TournamentMatchingView::CheckWhenBack(Func<void(bool)> callback) {
    // The first step back only closes the tactics and answers false, so the page stays; the next
    // one answers true.
    const bool isCovered = widget && widget->IsShowingTactics();
    if (isCovered) CompareTactics();
    callback(!isCovered);
}

void TournamentMatchingView::CompareTactics() {
    if (!widget) return;
    widget->CompareTactics();
    // Asked after the widget has switched, so the names follow its new state.
    Show(rootNames, !widget->IsShowingTactics());
}
void TournamentMatchingView::Replay() {
    const TournamentMatchSchema& match = *Param()->matchSchema;
    if (match.winTeamId.empty()) return UIAlert::Refuse("code.tournamentmatchingview.1");
    const auto battle = std::make_shared<FlagPvpBattle>();
    battle->purpose = FlagPvpBattle::Purpose::Tournament;
    // The replay uses the sides kept in the param and the match's own seed, not the teams as they
    // are today.
    battle->red = Param()->a;
    battle->blue = Param()->b;
    battle->round = match.round;
    battle->order = match.order;
    FlagPvpViewUtil::Begin(battle, match.battleSeed);
}

}  // namespace game
