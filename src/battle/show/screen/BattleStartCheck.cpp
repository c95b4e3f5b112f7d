/*
 * Collects, as readable phrases, what a battle lacks at its start; an empty list means that these
 * checks found nothing. FindMissing looks at the stage layout, the team's leader, the camera, one
 * fighter of each race and the report's template, in that order. The checks only read and append
 * to the shared list, so one gap doesn't keep the later groups from being looked at.
 */
#include "battle/show/screen/BattleStartCheck.h"

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/SpawnPoint.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraArea.h"
#include "battle/show/camera/CameraController.h"
#include "data/HeroRecords.h"
#include "engine/object/GameObject.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using Words = std::vector<std::string>;

void CheckLayout(Words& missing) {
    const Stage* stage = Stage::Instance();
    if (!stage) {
        // Returns at once, since everything below needs the stage; a missing layout ends the check
        // in the same way.
        missing.push_back("a Stage in the scene");
        return;
    }
    if (!stage->Layout()) {
        missing.push_back("a layout for this mode");
        return;
    }
    if (!stage->Layout()->GetFirstStartPoint()) missing.push_back("a start point in the layout");
    // Reports a point only if it was activated, has expired and still produced nobody. One that is
    // still waiting is no gap yet.
    for (const auto& point : stage->Layout()->SpawnPoints())
        if (point->WasActivated() && point->IsExpired() && point->SpawnedCount() == 0)
            missing.push_back("somebody to come from the spawn point " + std::string(point->Object().Name().View()));
}

void CheckCamera(const IActor* leader, Words& missing) {
    if (!CameraController::Instance()) {
        missing.push_back("a camera controller in the scene");
        return;
    }
    const CameraArea* area = CameraArea::FindCameraAreaByLayoutId(CameraArea::ActiveLayout());
    // Without a leader the position can't be tested; FindMissing has then already noted the lack
    // of heroes.
    if (!area) missing.push_back("a camera area of the active layout");
    else if (leader && !area->Contains(leader->Position())) missing.push_back("the team's leader inside a camera area");
}

/// Whatever one needs to strike.
void CheckFighter(const IActor& actor, Words& missing) {
    if (actor.IsDead() || actor.HasTag(ShownActor) || !ActorTypeUtil::IsCharacterType(actor.ActorType)) return;
    const RaceData* race = actor.Parameter().CachedRaceData();
    // Only known race data can excuse an actor. If it is null, the checks below still run.
    if (race && (race->aiType == 0 || race->actorSkillList.empty())) return;  // a lamp, a cart: they strike nobody
    const auto lacks = [&](const char* what) {
        missing.push_back(std::string(what) + " for race " + std::to_string(actor.Parameter().RaceType()));
    };
    if (!actor.AnimationSystem().IsAnimatorPlayable()) lacks("a playable animator");
    // Comes after the animator check on purpose: escorted and defended actors must still be able
    // to move, but need neither mind nor attack.
    if (actor.HasTag(EscortTargetActor | DefenseTargetActor)) return;  // others fight for it
    if (!actor.AISystem().BehaviorTree()) lacks("a mind");
    // The reach is asked for only once a skill is bound, so a fighter without one yields one
    // phrase here, not two.
    if (!actor.SkillSystem().GetBindingSkill(AnimationStateType::Attack1)) lacks("a skill bound to Attack1");
    else if (actor.ActionSystem().DefaultAttackRange() <= 0) lacks("an action with a reach in Attack1");
}

}  // namespace

Words BattleStartCheck::FindMissing(const ActorGroup* team) {
    Words missing;
    CheckLayout(missing);
    const IActor* leader = team ? team->Anchor() : nullptr;
    if (!leader) missing.push_back("heroes in the squad");
    else if (leader->TeamFlag != TeamFlagType::Red || !leader->IsControllable) missing.push_back("a leader whom the player may steer");
    CheckCamera(leader, missing);
    // Three actors of race 12 are checked once, through the first in the list, so "a mind for race
    // 12" appears at most once.
    std::vector<int32_t> seen;  // one of each race tells of all
    for (const auto& actor : ActorManager::Instance().Actors()) {
        if (!actor || std::find(seen.begin(), seen.end(), actor->Parameter().RaceType()) != seen.end()) continue;
        seen.push_back(actor->Parameter().RaceType());
        CheckFighter(*actor, missing);
    }
    if (!ViewLoader::Instance().CanShow(ViewType::ReportView)) missing.push_back("a template for the report");
    return missing;
}

}  // namespace game
