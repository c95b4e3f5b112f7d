/*
 * Keeps the list of actors on the stage and answers searches in it, where the first match in the
 * order of coming wins. The searches by id or race and both enemy tests run through
 * FindActorByFilter, which skips references whose actor is gone. Once a frame OnLateUpdate hands a
 * copy of the list to LateUpdate, which raises the late events on those actors.
 */
#include "battle/actor/ActorManager.h"

#include "battle/actor/BattleTime.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(ActorManager)

void ActorManager::Add(IActor& actor) {
    // An actor added twice keeps its first place, and ActorAdded isn't raised again.
    for (const auto& known : _actors)
        if (known.Get() == &actor) return;
    _actors.push_back(&actor);
    ActorAdded(actor);
}
void ActorManager::RemoveActor(IActor& actor) {
    if (HasInstance()) std::erase_if(Instance()._actors, [&](const auto& known) { return !known || known.Get() == &actor; });
}

IActor* ActorManager::FindActorByFilter(const Func<bool(const IActor&)>& filter) const {
    for (const auto& actor : _actors)
        if (actor && filter(*actor)) return actor.Get();
    return nullptr;
}
IActor* ActorManager::FindActorByNetId(int32_t netId) const {
    return netId == 0 ? nullptr : FindActorByFilter([netId](const IActor& actor) { return actor.NetId == netId; });
}
IActor* ActorManager::FindActorByActorId(std::string_view actorId) const {
    return actorId.empty() ? nullptr : FindActorByFilter([actorId](const IActor& actor) { return actor.Parameter().ActorId() == actorId; });
}
IActor* ActorManager::FindActorByRaceType(int32_t raceType) const {
    return FindActorByFilter([raceType](const IActor& actor) { return actor.Parameter().RaceType() == raceType; });
}

void ActorManager::DestroyAll(const Func<bool(const IActor&)>& filter) {
    // A copy, since destroying an actor may change _actors. The latest comer goes first, and each
    // reference is tested when its turn comes.
    const List<Ref<IActor>> all = _actors;
    for (size_t i = all.size(); i-- > 0;)
        if (all[i] && (!filter || filter(*all[i]))) all[i]->DestroyActor(0);
}

/// Whom one fights: not things, not those who only show themselves.
static bool Fights(const IActor& actor) {
    return !actor.HasTag(ShownActor) && !ActorTypeUtil::IsNonCharacterType(actor.ActorType) && !actor.IsTrap() && !actor.IsSwitch() &&
           !actor.IsDead();
}
bool ActorManager::HasEnemy(const IActor& actor) const {
    return FindActorByFilter([&](const IActor& other) { return Fights(other) && actor.IsEnemyOf(other); }) != nullptr;
}
bool ActorManager::HasEnemyByTeamFlag(TeamFlagType teamFlag, bool includeNeutralActor) const {
    using enum TeamFlagType;
    const auto counts = [&](TeamFlagType side) {
        if (side == teamFlag) return false;
        // For Red a lone Green actor doesn't count here, though IsEnemyOf would call it an enemy.
        if (!includeNeutralActor) return side != Green && side != Yellow;
        // With neutrals only Red and Yellow overlook each other: Red counts Green, and Green
        // counts Yellow.
        return !(teamFlag == Red && side == Yellow) && !(teamFlag == Yellow && side == Red);
    };
    return FindActorByFilter([&](const IActor& other) { return Fights(other) && counts(other.TeamFlag); }) != nullptr;
}

void ActorManager::LateUpdate(const std::vector<Ref<IActor>>& actors) {
    // The event is the outer loop, so no actor gets LateUpdate before all have had
    // BeginLateUpdate.
    for (Event<> ActorEvents::* round : {&ActorEvents::BeginLateUpdate, &ActorEvents::LateUpdate, &ActorEvents::EndLateUpdate})
        for (const auto& actor : actors)
            if (actor) (actor->Events().*round)();
}
void ActorManager::OnLateUpdate() {
    if (BattleManualUpdator::IsActivating()) return;
    _tempActors.assign(_actors.begin(), _actors.end());  // whoever comes or goes meanwhile doesn't disturb the rounds
    LateUpdate(_tempActors);
    _tempActors.clear();
}

}  // namespace game
