#include "battle/show/intro/GameMode_IntroTutorial.h"

#include "account/hero/ActorDescTool.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/screen/UIBattleTargetHp.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "battle/show/speech/Speech.h"
#include "text/Localizer.h"
#include "ui/UIBlockerManager.h"
#include "ui/UILock.h"
#include "ui/UINoticePopup.h"

namespace game {

bool GameMode_IntroTutorial::Pausable() const {
    if (UIBlockerManager::IsBlocked() || UILock::HasAnyExclusiveLock() || CutsceneEventManager::IsPlaying()) return false;
    const CameraController* camera = CameraController::Instance();
    if (!camera || camera->StartCameraState() != StartCameraStateType::Done || camera->IsPlayingCameraAnimation()) return false;
    const BattleView* view = BattleView::Instance();
    return !(view && view->Result() != BattleResult::None) && UIPopupBase::Popups().empty() && !SpeechManager::Instance().IsShowing();
}

void GameMode_IntroTutorial::OnSpawn(IActor& actor) {
    GameMode::OnSpawn(actor);
    if (actor.HpBar != HpBarType::BigBoss) return;
    BattleView* view = BattleView::Instance();
    if (UIBattleTargetHp* panel = view ? view->ShowSubUI<UIBattleTargetHp>() : nullptr)
        panel->SetCustomName(ActorDescTool::BuildActorCustomName(actor.Parameter().RaceType(), "Barden"));
}

void GameMode_IntroTutorial::OnControlStateChanged(ControlState state) {
    GameMode::OnControlStateChanged(state);
    if (state != ControlState::Paused) return;
    UINoticePopup::Show(Localizer::LT("code.gamemode_introtutorial.1"), [](UIPopupResult) {
        if (PlayerController::HasInstance()) PlayerController::Instance().SetControlState(ControlState::Playing);
    });
}

}  // namespace game
