/*
 * Finds the stage of the present world and answers from it which rules hold and whom the player
 * commands. The other lookups go through Current, so without a stage they give default rules or
 * null.
 */
#include "battle/rules/actor/IStage.h"

#include "battle/rules/actor/ActorGroup.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(IStage, navMeshHeightType)

IStage* IStage::Current() {
    // Whoever looks for a target asks for each whom he might mean.
    static PerWorld<Ref<IStage>> known;
    // The remembered stage counts only while it lives and is active; otherwise the world is
    // searched again.
    if (IStage* stage = known.Get(); stage && !stage->IsDying() && stage->Object().IsActive()) return stage;
    if (!World::IsAnywhere()) return nullptr;
    known = World::Here().Find<IStage>();
    return known.Get();
}
const BattleRules& IStage::CurrentRules() {
    static const BattleRules none;
    const IStage* stage = Current();
    return stage ? stage->Rules() : none;
}
ActorGroup* IStage::PlayerGroup() {
    const IStage* stage = Current();
    return stage ? stage->ControlGroup().get() : nullptr;
}
IActor* IStage::PlayerActor() {
    const ActorGroup* group = PlayerGroup();
    return group ? group->ControlActor() : nullptr;
}

}  // namespace game
