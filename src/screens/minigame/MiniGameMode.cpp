/*
 * Reads the rules of the timed games from their balance rows and clears popups and speed when a
 * play ends; Init has to come before Start, because OnStart hands on the speed that Init has read.
 */
#include "screens/minigame/MiniGameMode.h"

#include "core/TimeController.h"
#include "data/BalanceManager.h"
#include "data/MinigameRecords.h"
#include "ui/UIPopupBase.h"

namespace game {
void MiniGameMode_CookingRecipe::Init() {
    if (MiniGameRows().cookingRecipe) _duration = MiniGameRows().cookingRecipe->playTime;
}
void MiniGameMode_KnifeHit::Init() {
    if (MiniGameRows().knifeHit) _duration = MiniGameRows().knifeHit->playTime;
}
void MiniGameMode_MobDivision::Init() {
    const MobDivisionData* data = MiniGameRows().mobDivision.get();
    if (!data) return;
    _duration = data->playTime;
    // Only a speed above 0 is taken, since OnUpdate divides by it. At 2, a frame of 0.04 seconds
    // costs the player 0.02.
    if (data->timeScale > 0) _timeScale = data->timeScale;
}

void MiniGameMode_CookingRecipe::OnEnd() { UIPopupBase::CloseAllPopup(); }
void MiniGameMode_EllaDefense::OnEnd() { UIPopupBase::CloseAllPopup(); }

// Resets the speed for a play that was left without End, too.
MiniGameMode_MobDivision::~MiniGameMode_MobDivision() { TimeController::Instance().SetTimeScaleFor(_screen, TimeLayerType::Action, 1); }
void MiniGameMode_MobDivision::OnStart() { TimeController::Instance().SetTimeScaleFor(_screen, TimeLayerType::Action, _timeScale); }
void MiniGameMode_MobDivision::OnEnd() {
    UIPopupBase::CloseAllPopup();
    TimeController::Instance().SetTimeScaleFor(_screen, TimeLayerType::Action, 1);
}

}  // namespace game
