// The parts of a battle that BattleViewController counts off, and on again.
#include "battle/rules/actor/ActorManager.h"
#include "battle/show/hud/HudRoot.h"
#include "battle/show/hud/OffScreenIndicator.h"
#include "battle/show/screen/BattleViewController.h"
#include "battle/show/screen/PlayerController.h"

namespace game {

// Registered during static initialisation, so nobody calls it by name. Each change applies all
// four switches anew from the present flags and needs no memory of the former state.
static const Subscription parts = BattleViewController::Changed.Add([] {
    using View = BattleViewController;
    ActorManager& actors = ActorManager::Instance();
    actors.Playable = !View::IsOff(View::DisablePlayable);
    // Clearing Playable is followed by stopping actions that already run. This repeats on each
    // change while the flag is off.
    if (!actors.Playable)
        for (const auto& actor : actors.Actors())
            if (actor && !actor->HasTag(CutsceneActor | ModelViewerActor)) actor->ActionSystem().Stop();
    PlayerController::Instance().SetIsActive(!View::IsOff(View::DisablePlayerController));
    // The HUD and the arrows may not exist, hence the null checks.
    if (HudRoot* hud = HudRoot::Instance()) hud->SetShown(!View::IsOff(View::DisableHudRoot));
    if (auto* arrows = OffScreenIndicatorManager::Instance()) arrows->SetActive(!View::IsOff(View::DisableOffscreenIndicator));
});

}  // namespace game
