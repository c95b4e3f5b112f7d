#include "battle/show/screen/BattleViewController.h"

#include "battle/rules/actor/ActorManager.h"
#include "battle/show/hud/HudRoot.h"
#include "battle/show/hud/OffScreenIndicator.h"
#include "battle/show/screen/PlayerController.h"

namespace game {

void BattleViewController::Count(int32_t flags, int32_t by) {
    for (int bit = 0; bit < FlagNum; ++bit)
        if (flags & 1 << bit) _cntDict[size_t(bit)] += by;
    Invalidate();
}

void BattleViewController::Invalidate() {
    ActorManager& actors = ActorManager::Instance();
    actors.Playable = _cntDict[1] < 1;
    if (!actors.Playable)
        for (const auto& actor : actors.Actors())
            if (actor && !actor->HasTag(CutsceneActor | ModelViewerActor)) actor->ActionSystem().Stop();
    PlayerController::Instance().SetIsActive(_cntDict[0] < 1);
    if (HudRoot* hud = HudRoot::Instance()) hud->SetShown(_cntDict[2] < 1);
    if (auto* arrows = OffScreenIndicatorManager::Instance()) arrows->SetActive(_cntDict[3] < 1);
}

}  // namespace game
