// Choosing who is called into a running battle.

#include "account/hero/ActorDescTool.h"
#include "battle/show/screen/UIBreakIntoController.h"
#include "data/HeroRecords.h"
#include "engine/base/Hook.h"
#include "screens/parts/hero/UIActorSelectionPopup.h"
#include "screens/parts/team/SquadViewParam.h"
#include "screens/team/SquadUtil.h"
#include "text/Localizer.h"

namespace game {
namespace {

// The battle's controller asks for a hero through two hooks, and both get their bodies here. The
// first opens the selection popup, the second says which heroes may be offered for a squad.
const Fills callForHelp([] {
    UIBreakIntoController::chooseHero = [](const UIBreakIntoController::Choice& choice) {
        UIActorSelectionPopup::ShowParam param;
        param.type = UIActorSelectionPopup::Type::BreakInto;
        // The popup's second argument is dropped, and what choose answers goes back to the popup
        // unchanged.
        param.selectCallback = [choose = choice.choose](const Ptr<ActorSchema>& hero, const String&) { return choose(hero); };
        param.assignedStateDelegate = choice.isAssigned;
        param.cantUseStateDelegate = choice.cantUse;
        param.whyCantUse = [](const ActorSchema& hero) {
            return Localizer::LTFormat("ui.battle.called", ActorDescTool::GetActorName(hero.race));
        };
        param.actors = choice.actors;
        param.blockReason = choice.blockReason;
        param.breakIntoDesc = choice.description;
        // The parameters are moved away here, so whatever the popup needs must be set above. True
        // means that Show gave a popup back.
        return UIActorSelectionPopup::Show(std::move(param), choice.closed) != nullptr;
    };
    UIBreakIntoController::whoMayCome = [](const StageData& stage, int32_t squadIdx) {
        // The view parameter is a temporary and lives just until this call has returned.
        return SquadUtil::GetAssignableActors(squadIdx, *SquadViewParamCreator::CreateForAdventure(&stage, squadIdx),
                                              SquadUtil::GetAssignableActorsMode::All);
    };
});

}  // namespace
}  // namespace game
