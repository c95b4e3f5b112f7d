/*
 * Keeps one looping mark on the ground while a group assembles. Show replaces the former mark, and
 * OnUpdate takes it away once the group is gone or assembles no longer.
 */
#include "battle/show/screen/DestinationIndicator.h"

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(DestinationIndicator)

void DestinationIndicator::Show(Vec3 place, const std::shared_ptr<ActorGroup>& group) {
    Hide();
    mark = EffectLoader::SpawnPoolingEffectByPath("Effect/Stage/DestinationIndicator");
    if (!mark) return;
    mark->SetLoop(true);
    // The height is looked up at that place; place.y isn't used as it stands.
    mark->Object().SetPosition({place.x, PathFinder::GetBottomHeight(place), place.z});
    gathering = group;
}
void DestinationIndicator::Hide() {
    if (mark) mark->Stop(true);
    mark = nullptr;
}

void DestinationIndicator::OnUpdate() {
    if (!mark) return;
    // Held weakly, so the mark doesn't keep a group alive.
    const auto group = gathering.lock();
    if (group && group->LiveActorCount() < 2) group->RemoveGroupAI(ActorGroup::AIType::Assemble);  // nobody is left to come
    if (!group || !group->IsAssembling()) Hide();
}

}  // namespace game
