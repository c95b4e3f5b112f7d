/*
 * Runs one room of an attacked fort: it notes which heroes of the fort belong there, brings them
 * in, holds them back and lets the fight begin. The constructor only collects places;
 * BringDefenders turns them into actors at rest, and Activate later frees both sides. How many
 * have fallen is worked out from the places and the actors that still stand.
 */
#include "battle/rules/fort/GuildFortressArea.h"

#include <algorithm>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "data/GuildWarRecords.h"
#include "data/TeamRecords.h"

namespace game {

GuildFortressArea::GuildFortressArea(StageGrid& grid, std::vector<Ref<GuildFortressAreaEntryPoint>> entryPoints,
                                     const GuildWarFortressSchema& fortress)
    : _grid(&grid), _entryPoints(std::move(entryPoints)) {
    // GetEntryPoint takes the first free point, so this order decides which places attackers fill
    // first.
    std::ranges::sort(_entryPoints, {}, [](const auto& point) { return point->index; });
    for (const auto& location : fortress.heroLocations) {
        const Vec3 at = location ? Vec3{location->x, 0, location->z} : Vec3{};
        // The fort lists the heroes of all its rooms together; only those whose position lies on
        // this grid are kept.
        const Ptr<ActorSchema> hero = location && StageGridManager::Get(at) == &grid ? fortress.FindActor(location->id) : nullptr;
        if (hero) _places.push_back({GuildFortressUnitContext::Create(hero), at});
    }
}

void GuildFortressArea::BringDefenders() {
    _hasDefenders = true;
    const std::shared_ptr<ActorGroup> group = ActorGroup::Create(false);
    // The group's concentrated attack is swapped for the free one.
    group->RemoveGroupAI(ActorGroup::AIType::Attack_Concentrate);
    group->AddGroupAI(ActorGroup::AIType::Attack_Free);
    for (const Place& place : _places) {
        GuildFortressUnit* unit = GuildFortress::CreateUnit(place.who, place.at, 0, true);
        if (!unit) continue;
        group->Add(*unit, false);
        _actors.emplace_back(unit);
        // Until Activate he neither acts nor can be aimed at; both have to be undone there.
        LetRest(*unit);
        unit->CantBeTarget = true;
        unit->EffectSystem().PlayEffect("Effect/Common/Effect_Common_MonsterSpawn_01", true);
        unit->EffectSystem().PlayEffect("Effect/Common/Effect_Common_SuddenDeathSmoke_01", false);
    }
}
bool GuildFortressArea::IsEmpty() const {
    return std::ranges::none_of(_actors, [](const auto& actor) { return actor && !actor->IsDead(); });
}
// Of 5 places with 2 defenders standing, 3 have fallen. Before they come nobody stands either, and
// without the flag all 5 would count as killed.
int32_t GuildFortressArea::KillEnemyNum() const {
    const auto stands = [](const auto& actor) { return actor && !actor->IsDead(); };  // the fallen are soon gone
    return _hasDefenders ? EnemyNum() - int32_t(std::ranges::count_if(_actors, stands)) : 0;
}

GuildFortressAreaEntryPoint& GuildFortressArea::GetEntryPoint(const IActor* actor) const {
    // When each point is taken, the first is shared. This needs at least one point in the room.
    const auto found = std::ranges::find_if(_entryPoints, [actor](const auto& point) { return point->IsEmpty(actor); });
    return found == _entryPoints.end() ? *_entryPoints.front() : **found;
}

void GuildFortressArea::LetRest(IActor& actor) {
    // Running tasks are stopped and the AI is set back before it is switched off, so LetFight has
    // nothing to do but switch it on.
    actor.ActionSystem().StopAllTasks();
    actor.AISystem().Restart();
    actor.AISystem().SetEnabled(false);
    actor.SkillSystem().SetEnabled(false);
}
void GuildFortressArea::LetFight(IActor& actor) {
    actor.AISystem().SetEnabled(true);
    actor.SkillSystem().SetEnabled(true);
}
void GuildFortressArea::Activate() {
    // Only the defenders were barred as targets, but attackers rest as well, so the second loop
    // goes over all actors of the battle.
    for (const auto& actor : _actors)
        if (actor) actor->CantBeTarget = false;
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor) LetFight(*actor);
}

}  // namespace game
