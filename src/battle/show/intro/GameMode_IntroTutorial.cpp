/*
 * Binds the introductory battle to the game: its rules, its look and what happens at its end. The
 * objects at namespace scope are set up by their constructors under the mode's and the contents'
 * types, while the class overrides what differs from an ordinary battle.
 */
#include "battle/show/intro/GameMode_IntroTutorial.h"

#include "account/hero/ActorDescTool.h"
#include "battle/show/intro/IntroTutorial.h"
#include "battle/show/panel/UIBattleTargetHp.h"
#include "battle/show/report/BattleEnd.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/screen/ModeLook.h"
#include "battle/show/screen/PlayerController.h"
#include "text/Localizer.h"
#include "ui/UINoticePopup.h"

namespace game {

namespace {

const ModeOf<GameMode_IntroTutorial> mode(GameModeType::IntroTutorial);
const LookOf look({GameModeType::IntroTutorial},
                  {.shouldShowMenuButtons = false,  // its words take their time: it has none to hurry or to let it go by itself
                   .firstCameraDistance = CameraDistanceModeType::Close,
                   .ignoreTimeScaleForCameraAnimation = true,
                   .shouldShowOffscreenIndicators = [](const IActor&) { return false; }});
// No report is opened; the end of the battle leads straight out of the tutorial.
const BattleEnd end(BattleContentsType::Tutorial, [](const BattleOutcome&, ReportViewParam& report) {
    report.opens = false;
    IntroTutorial::ExitIntroTutorial();
});

}  // namespace

GameMode_IntroTutorial::GameMode_IntroTutorial() {
    traits.supportAutoMoveToNextWave = true;
    traits.shouldCreatePlayerTeam = false;
}

bool GameMode_IntroTutorial::AskBeforeExit() {
    IntroTutorial::Instance().ShowSkipPopup();
    return true;
}

// The base goes first, then only the fighter with the BigBoss bar gets a custom name. Without a
// view or its panel the name is left out.
void GameMode_IntroTutorial::OnSpawn(IActor& actor) {
    GameMode::OnSpawn(actor);
    if (actor.HpBar != HpBarType::BigBoss) return;
    BattleView* view = BattleView::Instance();
    if (UIBattleTargetHp* panel = view ? view->FindSubUI<UIBattleTargetHp>() : nullptr)
        panel->SetCustomName(ActorDescTool::BuildActorCustomName(actor.Parameter().RaceType(), "Barden"));
}

void GameMode_IntroTutorial::OnControlStateChanged(ControlState state) {
    GameMode::OnControlStateChanged(state);
    if (state != ControlState::Paused) return;
    // Any answer resumes play, as the result is ignored. The controller is looked up again when
    // the popup closes, since the battle may be gone by then.
    UINoticePopup::Show(Localizer::LT("code.gamemode_introtutorial.1"), [](UIPopupResult) {
        if (PlayerController::HasInstance()) PlayerController::Instance().SetControlState(ControlState::Playing);
    });
}

}  // namespace game
